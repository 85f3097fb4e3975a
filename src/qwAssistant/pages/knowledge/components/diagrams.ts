/** Flowcharts in articles, drawn as pictures: what is written in them can't run or be clicked. */
let lastDiagram = 0

export async function drawDiagrams(article: Element): Promise<void> {
  const blocks = [...article.querySelectorAll('pre.language-mermaid')]
  if (!blocks.length) return
  const { default: mermaid } = await import('mermaid')
  mermaid.initialize({
    startOnLoad: false,
    securityLevel: 'strict',
    flowchart: { useMaxWidth: false },
  })
  for (const block of blocks) {
    const source = block.textContent ?? ''
    // a text with a mistake in it stays as it is written
    if (!(await mermaid.parse(source, { suppressErrors: true }))) continue
    const { svg } = await mermaid.render(`diagram-${++lastDiagram}`, source)
    const picture = new Image()
    picture.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
    picture.alt = source
    block.replaceChildren(picture)
  }
}
