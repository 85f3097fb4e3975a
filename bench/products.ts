/** Whether the products of a large deal are as light to change as a single one. */
import type { Browser } from 'playwright-core'
import { median, ms, signedInPage, type MeasuredPage } from './page.ts'

const FORM = '/crm/pages/createCustomer/createOpportunity'
const ROWS = 50
const CHANGES = 40
const TIMES = 9

interface Product {
  id: string
}

/** A stored deal with so many products; answers its id. */
async function addDeal({ page }: MeasuredPage, url: string, rows: number): Promise<string> {
  const headers = { Authorization: await page.evaluate(() => localStorage.getItem('mobile_token') ?? '') }
  const get = async <Data>(path: string): Promise<Data> =>
    (await (await page.request.get(`${url}api${path}`, { headers })).json()).data
  const [type] = await get<Product[]>('/crm/productType/formList')
  const products = await get<Product[]>(`/crm/product/formList?productTypeId=${type!.id}`)
  const opportunityProductList = Array.from({ length: rows }, (_, index) => ({
    productId: products[index % products.length]!.id,
    unitPrice: 12_500,
    count: 1,
    totalPrice: 12_500,
  }))
  const data = { opportunityProductList }
  const reply = await page.request.post(`${url}api/crm/opportunity`, { headers, data })
  return (await reply.json()).data.id
}

/** The script time of one change of a count, with all that follows from it. */
async function measureChange(measured: MeasuredPage, id: string, rows: number): Promise<number> {
  const { page, metric } = measured
  await measured.open(`${FORM}?id=${id}`)
  const lines = page.locator('.product-line')
  await lines.nth(rows - 1).waitFor()
  const more = await lines.first().getByRole('button', { name: '增加' }).elementHandle()
  const times: number[] = []
  for (let run = 0; run <= TIMES; run++) {
    const before = await metric('ScriptDuration')
    await more!.evaluate(async (button: HTMLElement, changes) => {
      for (let change = 0; change < changes; change++) {
        button.click()
        await new Promise(requestAnimationFrame)
      }
    }, CHANGES)
    // the first run compiles
    if (run) times.push(((await metric('ScriptDuration')) - before) / CHANGES)
  }
  return median(times)
}

export async function measureProducts(browser: Browser, url: string): Promise<void> {
  const measured = await signedInPage(browser, url)
  await measured.open(FORM)
  const [one, many] = [
    await measureChange(measured, await addDeal(measured, url, 1), 1),
    await measureChange(measured, await addDeal(measured, url, ROWS), ROWS),
  ]
  console.log(
    `count of a product    ${ms(many)} of script among ${ROWS}, ${ms(one)} alone: ${(many / one).toFixed(2)} times (at most 3)`,
  )
  await measured.context.close()
}
