/*
 * Serves two fixed HTML pages, one for signing and one for the contract text. The sign centre
 * hands out their links; opening a page changes no signing state, since the polls do that.
 */
import { Hono } from 'hono'

const page = (title: string, text: string) => `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<body style="margin: 0; padding: 48px 20px; font: 15px/1.9 sans-serif; text-align: center">
<h1 style="font-size: 20px">${title}</h1>
<p>${text}</p>
</body>
</html>`

/** Pages that stand in for the website of the e-signature provider. */
export const signingPages = new Hono()
  .get('/signing', (context) => context.html(page('电子签署', '合同稍后即签署完成，请返回应用')))
  .get('/contract', (context) => context.html(page('作者签约协议', '合同正文')))
