import { expect, it } from 'vitest'
import { toGcj02 } from './position'

it.each([
  ['Beijing', [116.377817, 39.911954], [116.384047, 39.913345]],
  ['Shanghai', [121.5272106, 31.1774276], [121.531542, 31.175304]],
  ['Shenzhen', [113.912316, 22.543847], [113.917176, 22.540796]],
  ['London', [-0.1276, 51.5072], [-0.1276, 51.5072]],
])('moves %s to where a Chinese map shows it', (_city, from, to) => {
  const { longitude, latitude } = toGcj02({ longitude: from[0]!, latitude: from[1]! })
  expect(longitude).toBeCloseTo(to[0]!, 5)
  expect(latitude).toBeCloseTo(to[1]!, 5)
})
