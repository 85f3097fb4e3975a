import { coreApi } from '@/api/core'
import type { Envelope } from '@/common/reply'
import { toast, withMask } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { useSocketStore } from '@/store/socket'
import { isCallable } from '@/util/dialling'
import { orNothing } from '@/util/requests'

/** The value of a phone field in a defined form. */
export interface PhoneField {
  defineFormVo?: unknown
  systemField?: string
}

export interface CallContext {
  /** Id of the record that holds the number. */
  detailId: string
  objectType: string
  /** The line of the call centre that places the call; without one the phone does. */
  channel?: string
}

const noNumber = () => toast('未获取到手机号，请重试')

function callDirectly(number: string): boolean {
  const isPossible = isCallable(number)
  if (isPossible) useSocketStore().callInBackground(number)
  else noNumber()
  return isPossible
}

/**
 * Calls a number as it is shown on a record. The server knows the numbers behind masked ones; its reply goes
 * to `onDone`, an empty record when it was not asked.
 */
export async function callPhone(
  shownNumber: string | number | null | undefined,
  field: PhoneField | null | undefined,
  { detailId, objectType, channel = '' }: Partial<CallContext> = {},
  onDone?: (reply: Envelope) => void,
): Promise<void> {
  const number = String(shownNumber ?? '')
  if (!field?.defineFormVo) return number ? phone.dial(number) : noNumber()

  const isMasked = number.includes('*')
  const query = { phone: number, objectId: detailId, objectType, systemField: field.systemField, channel }

  async function place(): Promise<Envelope> {
    if (channel) return coreApi[isMasked ? 'commonCallByMasked' : 'commonCallPhone'](query)
    if (!isMasked) {
      callDirectly(number)
      return {}
    }
    const reply = await coreApi.getPhoneByMasked(query)
    return callDirectly(reply.data ?? '') ? reply : { ...reply, success: 1 }
  }

  // a request that failed has told the user so
  const reply = await orNothing(withMask('', place))
  if (reply) onDone?.(reply)
}
