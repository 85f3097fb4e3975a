/** The sample server: hands each request to the handler of its path, and answers in one form. */
import { Hono } from 'hono'
import { admitAtWork, admitEverybody, admitPerson, admitUser, readCall, type Env } from './admission.ts'
import type { Call, Routes } from './call.ts'
import { commonRoutes } from './common.ts'
import { crmRoutes } from './crm/index.ts'
import { fileRoutes, openFileRoutes } from './files.ts'
import { noticeRoutes } from './notices.ts'
import { placeholderPage, webPages } from './pages.ts'
import { phoneRoutes } from './phone.ts'
import { placeRoutes } from './places.ts'
import { Refusal, toEnvelope, UnknownPath } from './reply.ts'
import { accountRoutes, openSignInRoutes, personRoutes } from './signIn.ts'
import { lockRoutes, openStaffRoutes, staffRoutes } from './staff.ts'
import { disturb, testRoutes } from './testControls.ts'
import { ticketRoutes } from './tickets.ts'
import { toDoRoutes } from './toDo.ts'
import { createWorlds, type Worlds } from './world.ts'

function serve<C extends Call>(app: Hono<Env>, admit: (call: Call) => C, ...tables: Routes<C>[]) {
  for (const [route, handler] of tables.flatMap(table => Object.entries(table))) {
    const [method = '', path = ''] = route.split(' ')
    app.on(method, path, async c => {
      try {
        const result = await handler(admit(readCall(c)))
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
  serve(api, admitEverybody, openSignInRoutes, openStaffRoutes, openFileRoutes)
  serve(api, admitPerson, personRoutes)
  serve(api, admitUser, lockRoutes)
  serve(api, admitAtWork, accountRoutes, staffRoutes, toDoRoutes, ticketRoutes, noticeRoutes)
  serve(api, admitAtWork, fileRoutes, placeRoutes, phoneRoutes, commonRoutes, crmRoutes)
  app.route('/api', api)

  serve(app, admitEverybody, testRoutes)
  app.get('/service/*', c => c.html(webPages[c.req.path] ?? placeholderPage))
  // the server has copies of the web pages that the app carries
  app.get('/mobile/static/*', c => {
    const { pathname, search } = new URL(c.req.url)
    return c.redirect(`${pathname.replace('/mobile', '')}.html${search}`)
  })
  app.get('/mobile/*', c => c.html(placeholderPage))

  app.notFound(c => {
    const call = `${c.req.method} ${c.req.path}`
    console.warn(`[sample server] does not know ${call}`)
    return c.json(toEnvelope(new Refusal(404, `示例服务器没有 ${call}`)))
  })
  return app
}
