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
      const { ok, status, body } = await fetch(url, {
        method: 'POST',
        headers,
        body: JSON.stringify(dataCon),
      })
      if (!ok) throw new Error(`The server answered ${status}`)
      this.reader = body?.pipeThrough(new TextDecoderStream()).getReader()
    } catch (error) {
      return console.error('Error fetching event stream:', error)
    }
    await this.readSSEMessages()
  }

  async readSSEMessages(): Promise<void> {
    let text = ''
    try {
      // a line may come in two pieces
      for (let end = false; !end;) {
        const { value = '', done } = (await this.reader?.read()) ?? { done: true }
        text += value
        end = done
      }
    } catch (error) {
      return console.error('Error reading SSE messages:', error)
    }
    this.onmessage(
      text
        .trim()
        .split('\n')
        .filter(Boolean)
        .map(line => line.replace('data:', '')),
    )
  }

  close(): void {
    try {
      this.reader?.releaseLock()
    } catch {
      // a read is under way: it ends with the stream
    }
  }
}
