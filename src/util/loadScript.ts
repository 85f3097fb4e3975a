/** Adds a script of another maker to the page. */
export function loadScript(address: string): Promise<void> {
  const script = Object.assign(document.createElement('script'), { src: address })
  return new Promise((resolve, reject) => {
    script.onload = () => resolve()
    script.onerror = () => {
      script.remove()
      reject(new Error(`Script load error: ${new URL(address).host}`))
    }
    document.head.append(script)
  })
}
