/** Whether a long text is pasted into the editor without a pause. */
import type { Browser } from 'playwright-core'
import { median, signedInPage } from './page.ts'

const LINES = 2000
const TIMES = 9

export async function measurePaste(browser: Browser, url: string): Promise<void> {
  const measured = await signedInPage(browser, url)
  await measured.open('/pages/schedule/writeResults?scheduleId=1')
  const editor = measured.page.locator('.editor-html__text')

  await editor.focus()
  const paste = (type: string, text: string) =>
    editor.evaluate(
      (element, [type, text]) => {
        element.replaceChildren()
        // the text goes where the cursor is
        getSelection()!.setPosition(element)
        const clipboardData = new DataTransfer()
        clipboardData.setData(type, text)
        const start = performance.now()
        element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
        // makes the browser lay the text out now
        element.getBoundingClientRect()
        return performance.now() - start
      },
      [type, text] as const,
    )

  const lines = Array.from({ length: LINES }, (_, index) => `第 ${index} 行`)
  const texts = {
    'text/plain': lines.join('\n'),
    'text/html': lines.map(line => `<p style="color: red">${line}</p>`).join(''),
  }
  for (const [type, text] of Object.entries(texts)) {
    const times: number[] = []
    for (let run = 0; run < TIMES; run++) times.push(await paste(type, text))
    console.log(`2,000 lines pasted    ${median(times).toFixed(1)} ms as ${type} (at most 500)`)
  }
  await measured.context.close()
}
