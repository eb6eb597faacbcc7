import { ok, type Endpoint } from '../../core/call.ts'

const names = { world: '世界', character: '角色' }

/**
 * The agreement contains unsafe HTML on purpose, such as `onerror`. The app has to remove it before it shows the
 * text.
 */
export const coCreateAgreement: Endpoint = {
  get_agreement: ({ query }) => {
    const name = names[query.type as keyof typeof names] ?? names.character
    return ok({
      title: `${name}共创发布协议`,
      is_required: 1,
      content: `<h2 style="color: #ff6b35">一、开放的范围</h2>
<p>发布以后，其他创作者可以读到你的${name}，并<strong>以它为基础</strong>写下新的故事。</p>
<h2>二、署名与权利</h2>
<ol><li>你始终是这个${name}的原作者，页面会一直写着你的名字。</li>
<li>由它写成的故事归写下故事的人所有，收益按下表分配。</li></ol>
<table><tr><th>收益</th><th>原作者</th><th>续写者</th></tr><tr><td>打赏</td><td>30%</td><td>70%</td></tr></table>
<h2>三、发布前请确认</h2>
<p>内容为你原创，不含他人的隐私。完整条款见<a href="https://help.example.com/co-create">共创说明</a>。</p>
<img src="/seal.png" alt="" onerror="document.title = '不该运行'">`,
    })
  },
}
