/** A faint text of the company's own over every screen, while its configuration says so. */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { staffToken } from '@/common/session'
import { on } from '@/shell/events'
import { useSetupStore } from '@/store/setup'

export const ANGLE = (-20 * Math.PI) / 180
const ROW = 80

export interface Layout {
  fontSize: number
  /** Side of the square that holds the text once; the squares overlap. */
  tile: number
  /** Upper left corners of the squares. */
  corners: [x: number, y: number][]
}

const count = (length: number, step: number) => Math.ceil(length / step) + 2

/** Where the text stands in a window of this size, in pixels. */
export function layOut(text: string, width: number, height: number): Layout {
  const unit = width / 750
  const tile = Math.min(1000 * unit, Math.max(200 * unit, 20 * text.length))
  const column = 0.6 * tile
  const corners = Array.from({ length: count(height, ROW) }, (_row, row) =>
    Array.from({ length: count(width, column) }, (_column, at): [number, number] => [
      at * column,
      row * ROW - tile / 2,
    ]),
  ).flat()
  return { fontSize: 24 * unit, tile, corners }
}

export function useWatermark() {
  const setup = useSetupStore()
  const isWatermark = computed(() => Number(setup.myConfigData.isWatermarke) === 1)
  const watermarkText = computed(() => setup.myConfigData.watermarkText || '添加水印文案')
  /** The login screen hides it, the next configuration brings it back. */
  const isHidden = ref(false)

  const listeners = [
    on('qz-show-watermark', () => (isHidden.value = false)),
    on('qz-hide-watermark', () => (isHidden.value = true)),
  ]
  onScopeDispose(() => listeners.forEach(stop => stop()))
  watch(
    () => setup.myConfigData,
    // one that comes after the user has signed out is late
    () => (isHidden.value = !staffToken()),
  )

  return { watermarkText, isShown: computed(() => isWatermark.value && !isHidden.value) }
}
