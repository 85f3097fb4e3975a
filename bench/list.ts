/** Whether a long list takes its next page as lightly as its second one. */
import type { Browser } from 'playwright-core'
import { median, ms, signedInPage, type MeasuredPage } from './page.ts'

const SIZE = 20
const ROWS = 1000
const TIMES = 10

/** Answers any page of a list that never ends, with rows like the first one's. */
async function endlessContacts({ page }: MeasuredPage) {
  let samples: Record<string, unknown>[] = []
  await page.route('**/crm/contacts/page*', async route => {
    const current = Number(new URL(route.request().url()).searchParams.get('current'))
    if (!samples.length) samples = (await (await route.fetch()).json()).data.records
    const records = samples.map((row, index) => ({ ...row, id: String(current * SIZE + index) }))
    await route.fulfill({ json: { code: 200, success: 0, data: { records, total: 99_999, pages: 5000 } } })
  })
}

/** The work of the page's thread from the end of the list to the rows that follow. */
async function addPage({ page, metric }: MeasuredPage, rows: number): Promise<number> {
  const before = await metric('TaskDuration')
  await page.evaluate(async wanted => {
    const list = document.querySelector('.paged-list')!
    list.scrollTo(0, list.scrollHeight)
    while (document.querySelectorAll('.record-card').length < wanted)
      await new Promise(resolve => setTimeout(resolve, 5))
    await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
  }, rows)
  return (await metric('TaskDuration')) - before
}

export async function measureList(browser: Browser, url: string): Promise<void> {
  const measured = await signedInPage(browser, url)
  await endlessContacts(measured)
  const second: number[] = []
  for (let run = 0; run < TIMES; run++) {
    await measured.open('/crm/pages/crmList/contacts')
    await measured.page.locator('.record-card').first().waitFor()
    await measured.page.waitForTimeout(300)
    second.push(await addPage(measured, 2 * SIZE))
  }
  for (let rows = 3 * SIZE; rows <= ROWS; rows += SIZE) await addPage(measured, rows)
  const late: number[] = []
  for (let run = 1; run <= TIMES; run++) late.push(await addPage(measured, ROWS + run * SIZE))
  const ratio = median(late) / median(second)
  console.log(
    `20 rows after 1,000   ${ms(median(late))}, second page ${ms(median(second))}: ${ratio.toFixed(2)} times (at most 1.5)`,
  )
  await measured.context.close()
}
