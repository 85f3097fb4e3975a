/** The sample server: hands each request to the handler of its path, and answers in one form. */
import { Hono } from 'hono'
import { guardedRoutes, readCall, type Area, type Env } from './admission.ts'
import type { Call, Routes } from './call.ts'
import * as areas from './areas.ts'
import { placeholderPage, webPages } from './pages.ts'
import { Refusal, toEnvelope, UnknownPath } from './reply.ts'
import { disturb, testRoutes } from './testControls.ts'
import { createWorlds, type Worlds } from './world.ts'

/** How much of a path is told; the rest is named pieces. */
const toldLength = ([route]: [string, unknown]) => route.search(/:|$/)

/** Paths that are told in full stand before those that take in many. */
function serve(app: Hono<Env>, routes: Routes<Call>) {
  for (const [route, handler] of Object.entries(routes).sort((a, b) => toldLength(b) - toldLength(a))) {
    const [method = '', path = ''] = route.split(' ')
    app.on(method, path, async c => {
      try {
        const result = await handler(readCall(c))
        return result instanceof Response ? result : c.json(toEnvelope(result))
      } catch (error) {
        if (error instanceof UnknownPath) return c.notFound()
        if (error instanceof Refusal) return c.json(toEnvelope(error))
        console.error(`[sample server] ${route}`, error)
        return c.json(toEnvelope(new Refusal(500, '服务器错误')))
      }
    })
  }
}

export function createApp(worlds: Worlds = createWorlds()) {
  const app = new Hono<Env>()
  app.use(async (c, next) => {
    c.set('world', worlds.of(c.req.header('Cookie')))
    c.set('body', await c.req.raw.arrayBuffer())
    await next()
  })
  app.use('/api/*', disturb)

  const api = new Hono<Env>()
  serve(api, Object.assign({}, ...Object.values<Area>(areas).map(guardedRoutes)))
  app.route('/api', api)

  serve(app, testRoutes)
  app.get('/service/*', c => c.html(webPages[c.req.path] ?? placeholderPage))
  // the server has copies of the web pages that the app carries
  app.get('/mobile/static/*', c => {
    const { pathname, search } = new URL(c.req.url)
    return c.redirect(`${pathname.replace('/mobile', '')}.html${search}`)
  })
  // what links and frames name as the mobile site is the app itself; a browser keeps the screen's address
  app.get('/mobile/', c => c.redirect('/'))
  app.get('/mobile/*', c => c.html(placeholderPage))

  app.notFound(c => {
    const call = `${c.req.method} ${c.req.path}`
    console.warn(`[sample server] does not know ${call}`)
    return c.json(toEnvelope(new Refusal(404, `示例服务器没有 ${call}`)))
  })
  return app
}
