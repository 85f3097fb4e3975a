/** The headings of a text, each below the one that it belongs to. */
export interface Heading {
  tag: string
  /** Also the class of the heading, by which it is found. */
  id: string
  level: number
  /** Its inner markup. */
  textContent: string
  children: Heading[]
}

/** Numbers the headings, and lists them. Those that their writer gave attributes are left alone. */
export function readHeadings(root: ParentNode): Heading[] {
  const top: Heading[] = []
  const headings = [...root.querySelectorAll('h1, h2, h3, h4, h5, h6')].filter(
    ({ attributes }) => !attributes.length,
  )
  headings.forEach((element, index) => {
    const tag = element.localName
    const level = Number(tag[1])
    const id = `${tag}${index + 1}`
    element.className = id

    let siblings = top
    for (let step = 1; step < level && siblings.length; step++) siblings = siblings.at(-1)!.children
    siblings.push({ tag, id, level, textContent: element.innerHTML, children: [] })
  })
  return top
}
