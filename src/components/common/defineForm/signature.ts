/** What is drawn on a pad, and the picture that it makes. Both stand upright, whichever way the pad is held. */
type Point = [x: number, y: number]

const pen = { strokeStyle: '#333', lineWidth: 5, lineCap: 'round', lineJoin: 'round' } as const
/** The ground of a pad where it is larger than the picture: nothing can be written there. */
const BESIDE = '#f5f7fa'

/** Curves lead from middle to middle, so that they meet without a corner. */
function drawStroke(context: CanvasRenderingContext2D, stroke: Point[]): void {
  context.beginPath()
  context.moveTo(...stroke[0]!)
  stroke.forEach(([x, y], index) => {
    const [nextX, nextY] = stroke[index + 1] ?? [x, y]
    context.quadraticCurveTo(x, y, (x + nextX) / 2, (y + nextY) / 2)
  })
  context.stroke()
}

export function createDrawing() {
  const strokes: Point[][] = []
  /** The size of the picture: that of the pad on which it was begun. */
  let width = 0
  let height = 0
  /** From the picture to the pad that shows it. */
  let view: DOMMatrix

  function drawOn(canvas: HTMLCanvasElement, wide: number, high: number, place: DOMMatrix): void {
    canvas.width = wide * devicePixelRatio
    canvas.height = high * devicePixelRatio
    const context = canvas.getContext('2d')!
    context.fillStyle = BESIDE
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.setTransform(new DOMMatrix().scaleSelf(devicePixelRatio).multiplySelf(place))
    context.clearRect(0, 0, width, height)
    context.rect(0, 0, width, height)
    context.clip()
    Object.assign(context, pen)
    for (const stroke of strokes) drawStroke(context, stroke)
  }

  function inPicture([x, y]: Point): Point {
    const point = view.inverse().transformPoint({ x, y })
    return [point.x, point.y]
  }

  return {
    isEmpty: () => !strokes.length,
    begin: (point: Point) => void strokes.push([inPicture(point)]),
    follow: (point: Point) => void strokes.at(-1)!.push(inPicture(point)),
    takeBack: () => void strokes.pop(),
    clear: () => void strokes.splice(0),

    /** A pad on its side has the top of the picture at its right. */
    show(canvas: HTMLCanvasElement, isOnSide: boolean): void {
      const { clientWidth, clientHeight } = canvas
      const [wide, high] = isOnSide ? [clientHeight, clientWidth] : [clientWidth, clientHeight]
      if (!strokes.length) [width, height] = [wide, high]
      const scale = Math.min(wide / width, high / height)
      view = new DOMMatrix(isOnSide ? [0, 1, -1, 0, clientWidth, 0] : undefined)
        .translateSelf((wide - width * scale) / 2, (high - height * scale) / 2)
        .scaleSelf(scale)
      drawOn(canvas, clientWidth, clientHeight, view)
    },

    toPicture(): Promise<Blob | null> {
      const picture = document.createElement('canvas')
      drawOn(picture, width, height, new DOMMatrix())
      return new Promise(resolve => picture.toBlob(resolve))
    },
  }
}

export type Drawing = ReturnType<typeof createDrawing>
