/** The first character, in the order of the phone book, that is read with each letter. */
const firsts = [...'阿八嚓哒妸发旮哈讥咔垃痳拏噢妑七呥扨它穵夕丫帀']
const letters = 'ABCDEFGHJKLMNOPQRSTWXYZ'

/** The letter under which a name stands; names that begin otherwise stand under a sign of their own. */
export function initialOf(name: string): string {
  const first = name.slice(0, 1)
  if (/[a-z]/i.test(first)) return first.toUpperCase()
  if (!/\p{Script=Han}/u.test(first)) return '#'
  const place = firsts.findLastIndex(mark => first.localeCompare(mark, 'zh-Hans-CN') >= 0)
  return letters[Math.max(place, 0)]!
}
