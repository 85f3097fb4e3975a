/** Makes up the contents of sample files. */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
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

/** One page with a few lines, in a font that readers bring themselves. */
function writePdf(lines: readonly string[]): Buffer {
  const text = lines
    .map(line => `<${Buffer.from(line, 'utf16le').swap16().toString('hex')}> Tj T*`)
    .join('\n')
  const content = `BT /F1 18 Tf 30 TL 60 760 Td\n${text}\nET`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    '<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UTF16-H /DescendantFonts [6 0 R] >>',
    '<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 4 >> /W [1 95 500] /FontDescriptor 7 0 R >>',
    '<< /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >>',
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

const quotation = ['报价单 BJ-0028', '', '自动装箱机 PK-30　1 台', '合计　¥286,000.00']
const installation = ['1. 地面平整度不超过 5 mm。', '2. 接入 380 V 电源。', '3. 气源压力 0.6 MPa。']

/** What single files say; the others of their kind are all alike. */
const lines: Record<string, string[]> = {
  '五大产品线.pdf': [
    '五大产品线',
    '',
    '1　装箱机 PK：每分钟 8 到 30 箱',
    '2　码垛机 PL：每小时 12 托',
    '3　输送线 CV：滚筒与皮带，按米报价',
    '4　贴标机 LB：平面、侧面与圆瓶',
    '5　视觉检测 VS：缺陷从 0.2 毫米起',
  ],
  '进车间的规矩.txt': [
    '1. 走黄线以内，不跨越输送线。',
    '2. 长发束起，手套不靠近旋转的部件。',
    '3. 机器停下不等于断电：没有挂牌，不伸手。',
    '4. 听到急停声，原地站住，等班长示意。',
  ],
}

const kinds: Record<string, { type: string; make: (fileName: string) => Buffer | string }> = {
  png: { type: 'image/png', make: drawPlan },
  pdf: {
    type: 'application/pdf',
    make: name => writePdf(lines[name] ?? quotation),
  },
  csv: { type: 'text/csv', make: () => '﻿型号,节拍,功率\nPK-30,30 件/分,4.5 kW\nPK-R2,12 托/时,2.2 kW\n' },
  txt: {
    type: 'text/plain; charset=utf-8',
    make: name => (lines[name] ?? installation).map(line => `${line}\n`).join(''),
  },
  wav: { type: 'audio/wav', make: () => playTune() },
  mp4: { type: 'video/mp4', make: () => readFileSync(join(import.meta.dirname, 'lesson.mp4')) },
}

export function makeContent(fileName: string): { type: string; bytes: Uint8Array } {
  const kind = kinds[fileName.split('.').pop()!] ?? kinds.txt!
  return { type: kind.type, bytes: Buffer.from(kind.make(fileName)) }
}
