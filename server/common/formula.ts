/** Works out what a formula field holds: `${form_money}*${form_odds}/100`, with + - * / and brackets. */
import { attributesOf, fieldOf, isMoney, type Field, type Form } from '../crm/forms.ts'

/** Money is reckoned with in units. What a formula field holds is shown as it is: in units, too. */
export function calculate(form: Form, field: Field, values: Record<string, unknown>): string {
  const formula = String(attributesOf(field).formula ?? '')
  const numbers = formula.replace(/\$\{form_(\w+)\}/g, (_, name: string) => {
    const value = Number(values[name]) || 0
    const source = fieldOf(form, name)
    return `(${source && isMoney(source) ? value / 1000 : value})`
  })
  const result = reckon(numbers)
  if (!Number.isFinite(result)) return ''
  const hundredths = Math.round(result * 100)
  return String(isMoney(field) ? hundredths * 10 : hundredths / 100)
}

function reckon(text: string): number {
  const parts = text.match(/\d+(?:\.\d+)?(?:e[-+]?\d+)?|[-+*/()]/g) ?? []

  function factor(): number {
    const part = parts.shift()
    if (part === '-') return -factor()
    if (part !== '(') return Number(part)
    const value = sum()
    parts.shift()
    return value
  }
  function product(): number {
    let value = factor()
    while (parts[0] === '*' || parts[0] === '/')
      value = parts.shift() === '*' ? value * factor() : value / factor()
    return value
  }
  function sum(): number {
    let value = product()
    while (parts[0] === '+' || parts[0] === '-')
      value = parts.shift() === '+' ? value + product() : value - product()
    return value
  }
  return sum()
}
