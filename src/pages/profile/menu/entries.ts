import { openSupportArticle, openTutorial } from '@/shell/documents'

interface Look {
  name: string
  icon: string
  color: string
}
/**
 * An entry of the menu. It opens a page of the app, a list of the user's own posts in the writing community, or a
 * document, or it runs an action of the profile page. `mine` and `scope` name the list of posts.
 */
export type MenuEntry = Look &
  (
    | { route: string; discoverTab?: string }
    | { writingRecord: { kind: string; mine: string; scope?: string } }
    | { openDocument: () => unknown }
    | { action: 'youth-mode' | 'report' }
  )

const orange = 'var(--accent)'
const blue = 'var(--blue)'
const red = '#e5645f'
const green = '#4a9d6b'
const purple = '#8a6bd1'
const gold = '#d19a2b'

export const menuEntries: MenuEntry[] = [
  {
    name: '全民编辑',
    icon: 'fa-pencil',
    color: orange,
    writingRecord: { kind: 'manuscript', mine: 'posts' },
  },
  {
    name: '我的问答',
    icon: 'fa-circle-question',
    color: blue,
    writingRecord: { kind: 'discussion', mine: 'qa', scope: 'circle' },
  },
  { name: '我的评论', icon: 'fa-comment', color: green, route: '/pages/my-comments/my-comments' },
  { name: '我的点赞', icon: 'fa-thumbs-up', color: red, route: '/pages/my-likes/my-likes' },
  { name: '我的收藏', icon: 'fa-star', color: gold, route: '/pages/my-favorites/my-favorites' },
  { name: '全部作品', icon: 'fa-book', color: purple, route: '/pages/novel-list/novel-list' },
  { name: '我的钱包', icon: 'fa-wallet', color: orange, route: '/pages/wallet/wallet' },
  { name: '会员中心', icon: 'fa-crown', color: gold, route: '/pages/vip/vip' },
  { name: '邀请有礼', icon: 'fa-users', color: red, route: '/pages/invite/invite' },
  { name: '我的模板', icon: 'fa-table-cells-large', color: blue, route: '/pages/templates/templates' },
  { name: '私有库', icon: 'fa-lock', color: purple, route: '/pages/private-library/private-library' },
  {
    name: '公有库',
    icon: 'fa-globe',
    color: green,
    route: '/pages/discover/discover',
    discoverTab: 'public_library',
  },
  { name: '教程手册', icon: 'fa-book-open', color: blue, openDocument: openTutorial },
  { name: '全部作品', icon: 'fa-book', color: orange, route: '/pages/novel-list/novel-list' },
  { name: '智能拆书', icon: 'fa-chart-simple', color: purple, route: '/pages/review/review' },
  { name: '签约中心', icon: 'fa-file-lines', color: green, route: '/pages/sign-center/sign-center' },
  { name: '免费字包', icon: 'fa-gift', color: red, openDocument: openSupportArticle },
  { name: '未成年人模式', icon: 'fa-shield-halved', color: blue, action: 'youth-mode' },
  { name: '举报投诉', icon: 'fa-flag', color: red, action: 'report' },
  { name: '联系客服', icon: 'fa-phone', color: green, openDocument: openSupportArticle },
]
