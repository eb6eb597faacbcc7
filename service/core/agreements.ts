const agreements: Record<string, { title: string; parts: [heading: string, text: string][] }> = {
  '/users.html': {
    title: '用户隐私协议',
    parts: [
      ['一、我们收集的信息', '注册时的手机号，以及你在写作中主动填写的内容。'],
      ['二、信息的使用', '只用于提供创作、同步与客服，不向无关的第三方提供。'],
      ['三、你的权利', '你可以随时查看、更正你的信息，或申请注销账号。'],
    ],
  },
  '/yonghu.html': {
    title: '用户协议',
    parts: [
      ['一、服务内容', 'Quillmere 为作者提供写作、阅读与交流的工具。'],
      ['二、作品权利', '你在这里写下的文字，著作权归你所有。'],
      ['三、使用规范', '请勿发布违法、侵权或伤害他人的内容。'],
    ],
  },
  '/yinsi.html': {
    title: '隐私政策',
    parts: [
      ['一、权限说明', '只有在你选择图片、保存文件时才会申请相应权限。'],
      ['二、存储与安全', '作品保存在服务器上，传输全程加密。'],
      ['三、未成年人保护', '未满十八周岁的用户应在监护人陪同下使用。'],
    ],
  },
}

export const agreementPaths = Object.keys(agreements)

export function agreementPage(path: string) {
  const { title, parts } = agreements[path]
  return `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<body style="max-width: 40em; margin: 24px auto; padding: 0 20px; font: 15px/1.9 sans-serif; color: #1a1a1a">
<h1 style="font-size: 20px">${title}</h1>
${parts.map(([heading, text]) => `<h2 style="font-size: 16px">${heading}</h2>\n<p>${text}</p>`).join('\n')}
</body>
</html>`
}
