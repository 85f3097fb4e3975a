/** What is drawn on a pad that is read sideways: its strokes, and the upright picture that they make. */
type Point = [x: number, y: number]

const pen = { strokeStyle: '#333', lineWidth: 5, lineCap: 'round', lineJoin: 'round' } as const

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

  function drawOn(context: CanvasRenderingContext2D): void {
    Object.assign(context, pen)
    for (const stroke of strokes) drawStroke(context, stroke)
  }

  return {
    isEmpty: () => !strokes.length,
    begin: (point: Point) => void strokes.push([point]),
    follow: (point: Point) => void strokes.at(-1)!.push(point),
    takeBack: () => void strokes.pop(),
    clear: () => void strokes.splice(0),

    show(canvas: HTMLCanvasElement): void {
      const context = canvas.getContext('2d')!
      // a new size clears the canvas
      canvas.width = canvas.clientWidth * devicePixelRatio
      canvas.height = canvas.clientHeight * devicePixelRatio
      context.scale(devicePixelRatio, devicePixelRatio)
      drawOn(context)
    },

    /** The pad's right side is the picture's top. */
    toPicture({ width, height }: HTMLCanvasElement): Promise<Blob | null> {
      const upright = Object.assign(document.createElement('canvas'), { width: height, height: width })
      const context = upright.getContext('2d')!
      context.setTransform(0, -devicePixelRatio, devicePixelRatio, 0, 0, width)
      drawOn(context)
      return new Promise(resolve => upright.toBlob(resolve))
    },
  }
}

export type Drawing = ReturnType<typeof createDrawing>
