import type { Envelope } from '@/common/reply'
import { send } from '@/common/transport'

/** Asks the server without a sign-in. The caller reads the reply, and tells the user when it is a refusal. */
export const directPost = async <T = unknown>(
  url: string,
  data: object,
  header: Record<string, string> = {},
): Promise<Envelope<T>> =>
  (await send<T>({ method: 'POST', url, data, header: { 'Content-Type': 'application/json', ...header } }))
    .data
