/** Reads the tables of a workbook. */
import { read, utils, type WorkSheet } from '@e965/xlsx'

export interface SheetCell {
  text: string
  colspan?: number
  rowspan?: number
}

export interface ShownSheet {
  name: string
  rows: SheetCell[][]
  /** There is more in the file. */
  isCut: boolean
}

export const MOST_ROWS = 1000
const MOST_COLUMNS = 50

function readSheet(name: string, sheet: WorkSheet): ShownSheet {
  if (!sheet['!ref']) return { name, rows: [], isCut: false }
  const { s: start, e: end } = utils.decode_range(sheet['!ref'])
  const last = { r: end.r, c: Math.min(end.c, start.c + MOST_COLUMNS - 1) }
  const texts = utils.sheet_to_json<string[]>(sheet, {
    header: 1,
    raw: false,
    defval: '',
    blankrows: true,
    range: { s: start, e: last },
  })
  const rows: (SheetCell | null)[][] = texts.map(row => row.map(text => ({ text })))
  for (const { s: from, e: to } of sheet['!merges'] ?? []) {
    for (let r = from.r; r <= to.r; r++) rows[r - start.r]?.fill(null, from.c - start.c, to.c - start.c + 1)
    const row = rows[from.r - start.r]
    if (row)
      row[from.c - start.c] = {
        text: texts[from.r - start.r]![from.c - start.c] ?? '',
        colspan: to.c - from.c + 1,
        rowspan: to.r - from.r + 1,
      }
  }
  return {
    name,
    rows: rows.map(row => row.filter(cell => cell !== null)),
    isCut: Boolean(sheet['!fullref']) || last.c < end.c,
  }
}

export async function readSheets(file: Blob): Promise<ShownSheet[]> {
  const { SheetNames, Sheets, Workbook } = read(await file.arrayBuffer(), { sheetRows: MOST_ROWS })
  return SheetNames.filter((_, index) => !Workbook?.Sheets?.[index]?.Hidden).map(name =>
    readSheet(name, Sheets[name]!),
  )
}
