/** What every reply looks like. Some callers test `code`, others `success`: both are always right. */
export interface Envelope {
  code: number
  success: 0 | 1
  msg: string
  message: string
  data: unknown
}

const envelope = (code: number, msg: string, data: unknown): Envelope => ({
  code,
  success: code === 200 ? 0 : 1,
  msg,
  message: msg,
  data,
})

/** Thrown by a handler that will not do what it was asked for. */
export class Refusal extends Error {
  readonly code: number
  readonly data: unknown

  constructor(code: number, message: string, data: unknown = null) {
    super(message)
    this.code = code
    this.data = data
  }
}

/** Thrown by a handler that serves many paths, but not this one. */
export class UnknownPath extends Error {}

/** Returned by a handler that has something to say beside its data. */
export class Said {
  readonly message: string
  readonly data: unknown

  constructor(message: string, data: unknown = null) {
    this.message = message
    this.data = data
  }
}

export function toEnvelope(result: unknown): Envelope {
  if (result instanceof Said) return envelope(200, result.message, result.data)
  if (result instanceof Refusal) return envelope(result.code, result.message, result.data)
  return envelope(200, '操作成功', result ?? null)
}
