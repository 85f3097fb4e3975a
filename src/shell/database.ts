/** The browser's database, for what local storage can't hold. */
export const answerOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/** Gives work access to one store. What it wrote is on the disk when its promise resolves. */
export const openStore =
  (name: string, options?: IDBObjectStoreParameters) =>
  async <T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => Promise<T>): Promise<T> => {
    const request = indexedDB.open(name, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(name, options)
    const database = await answerOf(request)
    try {
      const transaction = database.transaction(name, mode)
      const written = new Promise((resolve, reject) => {
        transaction.oncomplete = resolve
        transaction.onabort = () => reject(transaction.error)
      })
      const [result] = await Promise.all([work(transaction.objectStore(name)), written])
      return result
    } finally {
      database.close()
    }
  }
