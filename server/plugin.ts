/** Lets the dev server and the preview server stand in for the company's server: one process, one origin. */
import type { IncomingMessage, Server } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import { Server as SocketServer } from 'socket.io'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { createApp } from './app.ts'
import { holderOf } from './secrets.ts'
import { createWorlds, type Worlds } from './world.ts'

const OWN_PATHS = /^\/(api|service|mobile|__test)\//

function answerRequests(middlewares: Connect.Server, worlds: Worlds) {
  const answer = getRequestListener(createApp(worlds).fetch, { overrideGlobalObjects: false })
  middlewares.use((request, response, next) => {
    if (OWN_PATHS.test(request.url ?? '')) void answer(request, response)
    else next()
  })
}

/** The app's socket stands beside the one by which the dev server tells of changes. */
function openSocket(server: Server, worlds: Worlds) {
  const sockets = new SocketServer(server, {
    destroyUpgrade: false,
    serveClient: false,
    transports: ['websocket'],
  })
  sockets.of('/user').on('connection', socket => {
    const request: IncomingMessage = socket.request
    const world = worlds.of(request.headers.cookie)
    const token = String(socket.handshake.query.Authorization)
    const userId = holderOf(token)
    if (!userId || world.endedTokens.has(token)) return socket.disconnect(true)
    const listener = { userId, emit: (event: string, payload: unknown) => void socket.emit(event, payload) }
    world.listeners.add(listener)
    socket.on('disconnect', () => world.listeners.delete(listener))
  })
}

export function sampleServer(): Plugin {
  const worlds = createWorlds()
  const join = ({ middlewares, httpServer }: ViteDevServer | PreviewServer) => {
    answerRequests(middlewares, worlds)
    if (!httpServer) return
    openSocket(httpServer as Server, worlds)
    // a connection that is closed for its age may take the next request along
    ;(httpServer as Server).keepAliveTimeout = 0
  }
  return { name: 'sample-server', configureServer: join, configurePreviewServer: join }
}
