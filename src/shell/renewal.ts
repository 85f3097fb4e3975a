/** A renewed app no longer has the files of the one that runs: then only a fresh start helps. */
import { showModal } from './feedback'

const askForPage = () => fetch(location.pathname, { cache: 'no-store' })

export const isServerThere = (): Promise<boolean> =>
  askForPage().then(
    reply => reply.ok,
    () => false,
  )

/** The page names the file that starts the app, which is called otherwise in each build. */
async function isRenewed(): Promise<boolean> {
  const start = document.querySelector('script[type=module][src]')?.getAttribute('src') ?? ''
  const page = await askForPage()
    .then(reply => (reply.ok ? reply.text() : start))
    .catch(() => start)
  return !page.includes(start)
}

let question: Promise<void> | undefined

async function ask(): Promise<void> {
  const agreed = await showModal({
    content: '应用可能已更新，重新打开后才能继续。未保存的内容会丢失。',
    confirmText: '重新打开',
  })
  if (agreed) location.reload()
  question = undefined
}

export const offerFreshStart = (): Promise<void> => (question ??= ask())

const offerWhereRenewed = async (): Promise<void> => void ((await isRenewed()) && (await offerFreshStart()))

/** For a file that a tap needs: nothing else would help, and so whoever has declined is asked again. */
export function wanted<File>(file: Promise<File>): Promise<File> {
  void file.catch(offerWhereRenewed)
  return file
}

/** Whoever has declined goes on with what is there. */
let wasOffered = false

/** To be called whenever a file of the app did not come. The user is asked once, whatever is missing. */
export async function noteMiss(): Promise<void> {
  if (wasOffered || !(await isRenewed()) || wasOffered) return
  wasOffered = true
  await offerFreshStart()
}
