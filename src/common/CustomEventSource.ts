/**
 * Reads an answer that the server streams in reply to a POST: its lines are collected, and handed to `onmessage`
 * at once when the stream has ended.
 */
export class CustomEventSource {
  onmessage: (lines: string[]) => void = () => undefined
  private reader: ReadableStreamDefaultReader<string> | undefined

  constructor(
    private readonly url: string,
    private readonly headers: Record<string, string>,
    private readonly dataCon: object,
  ) {
    void this.connect()
  }

  async connect(): Promise<void> {
    try {
      const { url, headers, dataCon } = this
      const { body } = await fetch(url, { method: 'POST', headers, body: JSON.stringify(dataCon) })
      this.reader = body?.pipeThrough(new TextDecoderStream()).getReader()
    } catch (error) {
      return console.error('Error fetching event stream:', error)
    }
    await this.readSSEMessages()
  }

  async readSSEMessages(): Promise<void> {
    const lines: string[] = []
    try {
      for (;;) {
        const { value, done } = (await this.reader?.read()) ?? { done: true }
        if (done) break
        const pieces = value?.trim().split('\n').filter(Boolean) ?? []
        lines.push(...pieces.map(piece => piece.replace('data:', '')))
      }
    } catch (error) {
      return console.error('Error reading SSE messages:', error)
    }
    this.onmessage(lines)
  }

  close(): void {
    try {
      this.reader?.releaseLock()
    } catch {
      // a read is under way: it ends with the stream
    }
  }
}
