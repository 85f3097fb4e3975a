/*
 * Checks the lookup of texts, the switch between languages and the start with a stored one. The
 * current language is state of the module, shared by all these tests, so it is set back after
 * each.
 */
import { computed } from 'vue'
import { afterEach, describe, expect, it } from 'vitest'
import { storage } from '@/shell/storage'
import { language, loadLanguage, setLanguage, t, type TextKey } from './i18n'

afterEach(() => setLanguage('zh-cn'))

describe('a text', () => {
  // A key without a text in the current language comes back as itself, which is why 'ja-jp',
  // having no table, shows 'common.cancel'.
  it.each<[string, TextKey, string]>([
    ['zh-cn', 'common.loading', '加载中...'],
    ['zh-cn', 'crm.lastTime', '最后跟进时间'],
    ['zh-cn', 'crm.invoice1', '所属发票 '],
    ['en-us', 'common.confirm', 'Sure'],
    ['en-us', 'defaultIn.notSetIn', 'Don&#39;t set it temporarily, enter directly'],
    ['en-us', 'workbench.avgResTime', 'Average  response time'],
    ['en-us', 'crm.noData', 'crm.noData'],
    ['en-us', 'dispatch.km', 'dispatch.km'],
    ['ja-jp', 'common.cancel', 'common.cancel'],
  ])('in %s, %s is "%s"', async (code, key, text) => {
    await setLanguage(code)
    expect(t(key)).toBe(text)
  })

  it('follows a change of language where it is shown', async () => {
    const shown = computed(() => t('common.cancel'))
    expect(shown.value).toBe('取消')
    await setLanguage('en-us')
    expect(shown.value).toBe('Cancel')
  })
})

it.each([
  ['en-us', 'en-us'],
  ['ja-jp', 'ja-jp'],
  ['', 'zh-cn'],
])('starts with "%s" stored in %s', async (stored, code) => {
  storage.set('language', stored)
  await loadLanguage()
  expect(language.value).toBe(code)
})

it('keeps the language that was chosen last, whichever arrives last', async () => {
  // The second call marks Chinese as wanted before the English texts arrive, so these are dropped
  // when they do.
  await Promise.all([setLanguage('en-us'), setLanguage('zh-cn')])
  expect(language.value).toBe('zh-cn')
})
