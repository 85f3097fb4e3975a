/*
 * Mounts the detail view with one image field that holds three files, then taps two of them. A
 * picture opens in the shared viewer, another kind of file goes to `previewFile`.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import * as preview from '@/common/preview'
import { overlays } from '@/shell/overlays'
import { screenKey } from '@/shell/screen'
import DefineFormDetail from './DefineFormDetail.vue'

it('shows all files of an image field as pictures, and opens the one that was tapped', () => {
  // The request stays pending, so the test needs no server and meets no failed load.
  vi.stubGlobal('fetch', () => new Promise(() => undefined))
  const openFile = vi.spyOn(preview, 'previewFile').mockResolvedValue()
  // The last file has only a url, neither id nor name, and still counts as a picture.
  const files = [{ id: '1', fileName: 'a.png' }, { id: '2', fileName: 'b.pdf' }, { url: '3' }]
  const field = { id: 'card', identification: 'card', name: '名片', formType: 'image' }
  const page = document.createElement('div')
  const app = createApp(DefineFormDetail, {
    crmDetailVoList: [{ defineFormContent: JSON.stringify(files), defineFormVo: field }],
    layoutData: [{ identification: 'card' }],
  })
  app
    .provide(screenKey, undefined as never)
    .use(createPinia())
    .mount(page)

  const [, paper, old] = page.querySelectorAll<HTMLElement>('.detail-pictures button')
  old!.click()
  // The viewer holds just the pictures, so the third file has index 1 there.
  expect(overlays.viewer).toMatchObject({
    index: 1,
    images: ['1', '3'].map(id => expect.stringMatching(`/${id}$`)),
  })
  paper!.click()
  expect(openFile).toHaveBeenCalledWith(expect.objectContaining({ id: '2' }), 'staff')
})
