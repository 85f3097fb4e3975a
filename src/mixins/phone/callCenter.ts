/** The providers that run the company's outgoing call lines. */
export interface CallCenterProvider {
  id: string
  name: string
  img: string
}

const logos = `${import.meta.env.BASE_URL}static/img/call`

export const callCenterList: readonly CallCenterProvider[] = [
  { id: 'zcytx', name: '中楚云通讯', img: `${logos}/zcytx_logo.svg` },
  { id: 'dlyh', name: '的卢云呼', img: `${logos}/dlyh_logo.svg` },
  { id: 'scdt', name: '四川多通', img: `${logos}/scdt_logo.svg` },
]

export const callCenterMap: Partial<Record<string, CallCenterProvider>> = Object.fromEntries(
  callCenterList.map(provider => [provider.id, provider]),
)
