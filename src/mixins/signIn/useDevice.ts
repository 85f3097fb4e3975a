import { phone } from '@/shell/phone'
import { storage } from '@/shell/storage'

/** This phone's id: a company may admit only the phones that it knows. */
function readDeviceId(): string {
  const stored = storage.text('visitorId')
  if (!stored) storage.set('visitorId', phone.deviceId)
  return stored || phone.deviceId
}

export function useDevice() {
  const deviceId = readDeviceId()
  return {
    deviceId,
    /** What the server is told of the phone with every sign-in and every choice of a company. */
    deviceFields: () => ({
      uniqueCode: deviceId,
      cid: phone.pushClientId,
      loginType: 'app',
      equipmentType: 'mobile',
    }),
  }
}
