/*
 * Checks the crop geometry with a picture twice as wide as high, which fills the frame at a scale
 * of 250 / 500 = 0.5.
 */
import { expect, it } from 'vitest'
import { cutOut, keepFilled, zoomAt } from './cropFrame'

const picture = { width: 1000, height: 500 }
const FRAME = 250

it('never leaves a part of the frame empty', () => {
  expect(keepFilled({ scale: 0, x: 0, y: 0 }, picture, FRAME)).toEqual({ scale: 0.5, x: 0, y: 0 })
  // At 0.5 the picture measures 500 by 250, so x may reach (500 - 250) / 2 = 125 and y has no
  // room. Clamping -40 yields -0, which `toEqual` tells from 0.
  expect(keepFilled({ scale: 0.5, x: 999, y: -40 }, picture, FRAME)).toEqual({ scale: 0.5, x: 125, y: -0 })
})

it('cuts out what shows in the frame', () => {
  expect(cutOut({ scale: 0.5, x: 0, y: 0 }, picture, FRAME)).toEqual({ left: 250, top: 0, side: 500 })
  // drawn to the right, the picture shows its left end
  expect(cutOut({ scale: 0.5, x: 125, y: 0 }, picture, FRAME)).toEqual({ left: 0, top: 0, side: 500 })
})

it('magnifies around the fingers', () => {
  const at = { x: 50, y: -20 }
  const before = { scale: 1, x: 10, y: 10 }
  // Gives x = 50 - 40 * 2 = -30 and y = -20 + 30 * 2 = 40.
  const after = zoomAt(before, 2, at)
  const underFingers = ({ scale, x, y }: typeof before) => [(at.x - x) / scale, (at.y - y) / scale]
  expect(underFingers(after)).toEqual(underFingers(before))
})
