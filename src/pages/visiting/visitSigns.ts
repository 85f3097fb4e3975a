/** What a visit is signed with: where, with which words and photos. */
import { systemApi } from '@/api/system'
import { noteHandled } from '@/components/flow/handledTasks'
import { escapeText, pictureMarkup, storedMarkup } from '@/util/richText'
import type { VisitPlace } from './visitPlace'

/** Rich text. Beside photos, lines of typed text need a mark to stay apart. */
export function signText(text: string, photos: readonly string[]): string {
  const words = escapeText(text)
  if (!photos.length) return storedMarkup(words)
  return `${words.replaceAll('\n', '<br>')}<div class="vis-img-box">${photos.map(pictureMarkup).join('')}</div>`
}

/** The address and, after a colon, the name of the place. */
export const placeText = ({ address = '', name }: VisitPlace): string =>
  name ? `${address}:${name}` : address

interface Sign {
  /** Of the plan. */
  id?: string
  taskId?: string
  procInsId?: string
  isSignOut: boolean
  place: VisitPlace
  content: string
}

const planSign = ({ id, isSignOut, place, content }: Sign) => {
  const scheduleResultBo = { content }
  const { latitude, longitude } = place
  return isSignOut
    ? systemApi.scheduleSignOut({
        id,
        signOutLat: latitude,
        signOutLng: longitude,
        signOutLoc: placeText(place),
        scheduleResultBo,
      })
    : systemApi.scheduleSignIn({
        id,
        lat: latitude,
        lng: longitude,
        signInLoc: placeText(place),
        scheduleResultBo,
      })
}

const taskSign = ({ taskId = '', procInsId, isSignOut, place, content }: Sign) => {
  const way = isSignOut ? 'signOut' : 'signIn'
  const clockInBo = {
    [`${way}Content`]: content,
    [`${way}Lng`]: place.longitude,
    [`${way}Lat`]: place.latitude,
    [`${way}Loc`]: placeText(place),
  }
  const send = isSignOut ? systemApi.taskSignOut : systemApi.taskSignIn
  return noteHandled(taskId, send({ taskId, procInsId, clockInBo }))
}

/** Of a plan, or of a task in a review. */
export const sendSign = (type: string, sign: Sign) => (type.includes('review') ? taskSign : planSign)(sign)
