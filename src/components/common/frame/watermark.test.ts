import { effectScope, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { emit } from '@/shell/events'
import { useSetupStore } from '@/store/setup'
import { layOut, useWatermark } from './watermark'
import { signIn, signOut } from '@/util/signIns'

it.each([
  [3, 100],
  [12, 240],
  [40, 500],
])('gives a text of %i letters a square of %i pixels', (letters, tile) => {
  expect(layOut('印'.repeat(letters), 375, 667).tile).toBe(tile)
})

it('covers the window, from above its upper edge on', () => {
  const { corners } = layOut('印'.repeat(12), 375, 667)
  expect(corners).toHaveLength(11 * 5)
  expect(corners[0]).toEqual([0, -120])
  expect(corners.at(-1)).toEqual([4 * 144, 10 * 80 - 120])
})

it('follows the configuration, and hides from the login screen until the next one', async () => {
  signIn('staff', 'token')
  const setup = useSetupStore()
  const scope = effectScope()
  const { isShown, watermarkText } = scope.run(useWatermark)!
  expect(isShown.value).toBe(false)

  setup.setMyConfig({ isWatermarke: '1' as unknown as number, watermarkText: '' })
  await nextTick()
  expect([isShown.value, watermarkText.value]).toEqual([true, '添加水印文案'])

  emit('qz-hide-watermark')
  expect(isShown.value).toBe(false)
  setup.setMyConfig({ isWatermarke: 1, watermarkText: '星河贸易' })
  await nextTick()
  expect([isShown.value, watermarkText.value]).toEqual([true, '星河贸易'])

  signOut('staff')
  setup.setMyConfig({ isWatermarke: 1 })
  await nextTick()
  expect(isShown.value).toBe(false)
  scope.stop()
})
