/**
 * Returns true for pages of the website. The app adds `h5id=app` to their URLs when it shows them. Other paths, such
 * as `/`, belong to the app itself.
 */
export const isWebsitePath = (path: string) => /[?&]h5id=app(&|$)/.test(path)

/**
 * The page that is shown for every path of the website. It displays the path and the signed-in user, links to another
 * page, and can close itself. It sends messages to the app with `hosted-page.js`. On phones, the app adds this script
 * to every page in an iframe; in a browser, the page has to load it itself.
 */
export const websitePage = (path: string) => `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Quillmere</title>
<script src="/static/hosted-page.js"></script>
<body style="margin: 0; padding: 32px 20px; font: 15px/1.9 sans-serif; color: #1a1a1a">
<h1 style="font-size: 20px">网站页面</h1>
<p>${path.replace(/[<&]/g, '')}</p>
<p id="user">未登录</p>
<p><a href="/next?h5id=app">下一页</a></p>
<button onclick="GuguNative.postMessage({ source: 'gugu', version: 1, type: 'close' })">关闭</button>
<script>
  if (localStorage.token) user.textContent = JSON.parse(localStorage.user).username
</script>
</body>
</html>`
