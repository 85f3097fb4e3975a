/** The company's work phones and where they are. */
import type { MapCallout, MapMarker } from '@/components/common/map/mapItems'
import { escapeText } from '@/util/richText'

export interface WorkPhone {
  id: string
  /** One number, or two with a comma between them. */
  imei?: string
  /** 1: online. */
  userStatus?: number
  /** 1: in use. */
  phoneStatus?: number
  phoneModel?: string
  userName?: string
  userBranchName?: string
}

export interface PhonePosition {
  id: string
  lat?: string | number | null
  lng?: string | number | null
  phoneInfo?: WorkPhone | null
}

/** Where a phone is drawn that has told no position. */
const CENTRE = { latitude: '39.9168', longitude: '116.4000' }

export const imeisOf = ({ imei = '' }: WorkPhone): [string, string] => {
  const [first = '', second = ''] = imei.split(',')
  return [first, second]
}

export const onlineText = ({ userStatus }: WorkPhone): string => (userStatus === 1 ? '在线' : '离线')

export const placeOf = ({ lat, lng }: PhonePosition) => ({
  latitude: lat || CENTRE.latitude,
  longitude: lng || CENTRE.longitude,
})

/** People and phones name themselves: what they are called is text. */
function getCallout(phone: WorkPhone): MapCallout {
  const [first, second] = imeisOf(phone)
  const lines = [
    `IMEI1：${first}`,
    `IMEI2：${second}`,
    `使用状态：${onlineText(phone)}`,
    `当前登录员工：${phone.userName ?? ''}`,
  ]
  const text = lines.map(line => `<p>${escapeText(line)}</p>`).join('')
  return { content: `${text}<p><b>查看定位详情 &gt;</b></p>`, display: 'ALWAYS', bgColor: '#fff' }
}

const icons = `${import.meta.env.BASE_URL}static/img/qwAssistant`

/** Only the chosen phone tells of itself. */
export const markerOf = (position: PhonePosition, isChosen: boolean): MapMarker => ({
  ...placeOf(position),
  id: position.id,
  iconPath: `${icons}/map_icon${position.phoneInfo?.userStatus === 1 ? 5 : 6}.png`,
  width: 60,
  height: 70,
  callout: isChosen ? getCallout(position.phoneInfo ?? { id: '' }) : undefined,
})
