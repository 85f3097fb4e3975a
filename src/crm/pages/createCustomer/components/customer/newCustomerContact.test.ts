/*
 * Mounts the contact step for a customer of the pool in a bare page, with the API calls replaced
 * by mocks, and works it as a user would. It fills two contacts, leaves one between them empty, is
 * refused once, deletes the empty one and then saves. The last checks read what the mocked save
 * was given. The steps build on each other, so their order matters.
 */
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { crmApi } from '@/api/crm'
import { systemApi } from '@/api/system'
import { feedback } from '@/shell/feedback'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import NewCustomerContact from './NewCustomerContact.vue'

/**
 * The timer fires after the promise callbacks already queued, so replies of the mocks have been
 * worked through by then.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))
const reply = (data: unknown) => ({ statusCode: 200, header: {}, data: { code: 200, data } }) as never

const field = (id: string, formType: string, attributes = {}) => ({
  id,
  identification: id,
  systemField: id,
  name: id,
  formType,
  attributes: JSON.stringify(attributes),
})
const defineFormList = [field('name', 'text', { isMust: 1 }), field('budget', 'amount')]

it('saves a customer of the pool with all contacts that are still there', async () => {
  vi.spyOn(systemApi, 'getFormSetFindNew').mockResolvedValue({ success: 0 })
  vi.spyOn(crmApi, 'addContactsList').mockResolvedValue(
    reply({ defineFormList, formStyle: { id: 'layout', content: JSON.stringify(defineFormList) } }),
  )
  const save = vi.spyOn(crmApi, 'addCustomerPool').mockResolvedValue(reply({}))
  // Whatever hook is asked for yields a fresh empty set, so the component can register without a
  // real screen behind it.
  const hooks = new Proxy({}, { get: () => new Set() })
  const page = document.createElement('div')
  createApp(NewCustomerContact, { customerForm: { source: 'app' }, pageType: 'customerPool' })
    .provide(screenKey, { hooks, route: '', query: {}, panels: new Set() } as unknown as Screen)
    .mount(page)
  await settled()

  const tap = async (button: string) => {
    page.querySelector<HTMLElement>(button)!.click()
    await settled()
  }
  const type = (id: string, value: string) => {
    const input = page.querySelector<HTMLInputElement>(`#form_item${id} input`)!
    input.value = value
    // Setting the value from code raises no event, so the form learns of the text through this
    // one.
    input.dispatchEvent(new Event('input'))
  }
  await tap('.add-button')
  await tap('.add-button')
  type('1_name', '沈一诺')
  type('1_budget', '12.5')
  type('3_name', '顾明')
  await tap('footer button')
  // The contact in the middle has no name, and name is the field marked as a must.
  expect(feedback.toast?.text).toBe('[name]不能为空')

  await tap('header button[aria-label=删除]')
  await tap('footer button')
  // The first call is the one after the deletion: had the refused attempt sent anything, it would
  // stand here with three contacts.
  const [{ source, contactsList }] = save.mock.calls[0] as [{ source: string; contactsList: object[] }]
  expect(source).toBe('app')
  // The typed 12.5 is sent as 12500, a thousand times as much, and the budget left empty is sent
  // as 0.
  expect(contactsList).toMatchObject([
    {
      formStyleId: 'layout',
      contactsDetailList: [{ defineFormContent: '沈一诺' }, { defineFormContent: 12500 }],
    },
    { formStyleId: 'layout', contactsDetailList: [{ defineFormContent: '顾明' }, { defineFormContent: 0 }] },
  ])
})
