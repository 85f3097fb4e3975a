/** Makes up the contents of sample files. */
import { drawPng } from '../png.ts'

/** A floor plan: a grid with a conveyor and four machines. */
function drawPlan(): Buffer {
  const machines = [90, 210, 330, 450]
  return drawPng(600, 400, (x, y) => {
    if (x < 6 || y < 6 || x > 593 || y > 393) return [90, 104, 130]
    if (machines.some(left => x > left && x < left + 70 && y > 110 && y < 170)) return [44, 104, 255]
    if (y > 190 && y < 220 && x > 50 && x < 560) return x % 24 < 3 ? [150, 160, 180] : [200, 208, 222]
    return x % 30 === 0 || y % 30 === 0 ? [228, 233, 242] : [250, 251, 254]
  })
}

/** One page with a few lines; the letters of the built-in fonts are Latin. */
function writePdf(lines: string[]): Buffer {
  const text = lines.map(line => `(${line}) Tj T*`).join('\n')
  const content = `BT /F1 18 Tf 26 TL 60 760 Td\n${text}\nET`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ]
  let file = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    const place = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return place
  })
  const table = places.map(place => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  const start = file.length
  file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${table}`
  return Buffer.from(
    `${file}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${start}\n%%EOF\n`,
    'latin1',
  )
}

/** Some seconds of a soft tune. */
function playTune(seconds = 12, rate = 8000): Buffer {
  const notes = [262, 330, 392, 330, 294, 349, 440, 349]
  const sound = Buffer.alloc(44 + seconds * rate)
  sound.write('RIFF')
  sound.writeUInt32LE(sound.length - 8, 4)
  sound.write('WAVEfmt ', 8)
  sound.writeUInt32LE(16, 16)
  sound.writeUInt16LE(1, 20)
  sound.writeUInt16LE(1, 22)
  sound.writeUInt32LE(rate, 24)
  sound.writeUInt32LE(rate, 28)
  sound.writeUInt16LE(1, 32)
  sound.writeUInt16LE(8, 34)
  sound.write('data', 36)
  sound.writeUInt32LE(seconds * rate, 40)
  for (let at = 0; at < seconds * rate; at++) {
    const time = at / rate
    const note = notes[Math.floor(time * 2) % notes.length]!
    sound[44 + at] = 128 + 50 * Math.exp(-((time * 2) % 1) * 3) * Math.sin(2 * Math.PI * note * time)
  }
  return sound
}

const kinds: Record<string, { type: string; make: () => Buffer | string }> = {
  png: { type: 'image/png', make: drawPlan },
  pdf: {
    type: 'application/pdf',
    make: () => writePdf(['Quotation BJ-0028', 'Automatic case packer PK-30', 'CNY 286,000.00']),
  },
  csv: { type: 'text/csv', make: () => '﻿型号,节拍,功率\nPK-30,30 件/分,4.5 kW\nPK-R2,12 托/时,2.2 kW\n' },
  txt: {
    type: 'text/plain; charset=utf-8',
    make: () => '1. 地面平整度不超过 5 mm。\n2. 接入 380 V 电源。\n3. 气源压力 0.6 MPa。\n',
  },
  wav: { type: 'audio/wav', make: playTune },
}

export function makeContent(fileName: string): { type: string; bytes: Uint8Array } {
  const kind = kinds[fileName.split('.').pop()!] ?? kinds.txt!
  return { type: kind.type, bytes: Buffer.from(kind.make()) }
}
