import { Hono } from 'hono'

export function createService() {
  const app = new Hono()
  app.all('*', (c) => c.json({ code: 404, msg: '接口不存在' }, 404))
  return app
}
