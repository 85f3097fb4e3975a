/**
 * Key-value storage that survives a restart. Texts are stored as they are, so that other pages of the same
 * origin can read them; any other value is stored as JSON behind a mark and comes back as what it was.
 */
const MARK = 'autostringify-'

function decode(text: string): unknown {
  if (!text.startsWith(MARK)) return text
  try {
    return JSON.parse(text.slice(MARK.length))
  } catch {
    return text
  }
}

function createStorage(kept: () => Storage) {
  /** Stands in where the browser refuses to keep anything (private windows, a full disk). */
  const memory = new Map<string, string>()

  function readText(key: string): string | null {
    if (memory.has(key)) return memory.get(key)!
    try {
      return kept().getItem(key)
    } catch {
      return null
    }
  }

  const storage = {
    /** The stored value, or `undefined`. */
    get<T = unknown>(key: string): T | undefined {
      const text = readText(key)
      return text === null ? undefined : (decode(text) as T)
    },

    /** The stored text, or an empty one when nothing or something else is stored. */
    text(key: string): string {
      const value = storage.get(key)
      return typeof value === 'string' ? value : ''
    },

    set(key: string, value: unknown): void {
      if (value === undefined) return storage.remove(key)
      const text = typeof value === 'string' ? value : MARK + JSON.stringify(value)
      try {
        kept().setItem(key, text)
        memory.delete(key)
      } catch {
        memory.set(key, text)
      }
    },

    remove(key: string): void {
      memory.delete(key)
      try {
        kept().removeItem(key)
      } catch {
        // nothing was stored there
      }
    },
  }
  return storage
}

export const storage = createStorage(() => localStorage)

/** Of this tab alone: it survives a reload, and ends with the tab. */
export const tabStorage = createStorage(() => sessionStorage)
