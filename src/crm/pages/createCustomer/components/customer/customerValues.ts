/** What a customer's form works out from its values. */
import { kindNamed } from '@/util/defineForm/fieldKinds'
import type { DefineFormContentVo } from '@/util/defineForm/model'

const textOf = (value: unknown): string => String(value ?? '')

/** A customer is stored under its name with the second one, such as that of a site, right behind it. */
export const withSecondName = (name: unknown, second: unknown): string => textOf(name) + textOf(second)

export function withoutSecondName(stored: unknown, second: unknown): string {
  const [name, ending] = [textOf(stored), textOf(second)]
  return name.endsWith(ending) ? name.slice(0, name.length - ending.length) : name
}

const isAsked = ({ formType = '', show, waived }: DefineFormContentVo): boolean =>
  !kindNamed(formType).isBox && show !== false && !waived

const isFilled = ({ defineFormContent: value }: DefineFormContentVo): boolean =>
  !['', '[]'].includes(textOf(value))

/** How many per cent of the fields that the form shows are filled in; `sent` are their values as sent. */
export function getInformationCompletion(
  entries: DefineFormContentVo[],
  sent: DefineFormContentVo[] = entries,
): number {
  const asked = sent.filter((_, index) => isAsked(entries[index]!))
  const filled = asked.filter(isFilled)
  if (filled.length === asked.length) return 100
  const percent = Math.round((filled.length / asked.length) * 1000) / 10
  return Math.round(Math.min(percent, 99))
}
