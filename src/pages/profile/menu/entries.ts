import { openSupportArticle, openTutorial } from '@/shell/documents'

interface Look {
  name: string
  iconClass: string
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
    iconClass: 'fa-pencil',
    color: orange,
    writingRecord: { kind: 'manuscript', mine: 'posts' },
  },
  {
    name: '我的问答',
    iconClass: 'fa-circle-question',
    color: blue,
    writingRecord: { kind: 'discussion', mine: 'qa', scope: 'circle' },
  },
  { name: '我的评论', iconClass: 'fa-comment', color: green, route: '/pages/my-comments/my-comments' },
  { name: '我的点赞', iconClass: 'fa-thumbs-up', color: red, route: '/pages/my-likes/my-likes' },
  { name: '我的收藏', iconClass: 'fa-star', color: gold, route: '/pages/my-favorites/my-favorites' },
  { name: '全部作品', iconClass: 'fa-book', color: purple, route: '/pages/novel-list/novel-list' },
  { name: '我的钱包', iconClass: 'fa-wallet', color: orange, route: '/pages/wallet/wallet' },
  { name: '会员中心', iconClass: 'fa-crown', color: gold, route: '/pages/vip/vip' },
  { name: '邀请有礼', iconClass: 'fa-users', color: red, route: '/pages/invite/invite' },
  { name: '我的模板', iconClass: 'fa-table-cells-large', color: blue, route: '/pages/templates/templates' },
  { name: '私有库', iconClass: 'fa-lock', color: purple, route: '/pages/private-library/private-library' },
  {
    name: '公有库',
    iconClass: 'fa-globe',
    color: green,
    route: '/pages/discover/discover',
    discoverTab: 'public_library',
  },
  { name: '教程手册', iconClass: 'fa-book-open', color: blue, openDocument: openTutorial },
  { name: '全部作品', iconClass: 'fa-book', color: orange, route: '/pages/novel-list/novel-list' },
  { name: '智能拆书', iconClass: 'fa-chart-simple', color: purple, route: '/pages/review/review' },
  { name: '签约中心', iconClass: 'fa-file-lines', color: green, route: '/pages/sign-center/sign-center' },
  { name: '免费字包', iconClass: 'fa-gift', color: red, openDocument: openSupportArticle },
  { name: '未成年人模式', iconClass: 'fa-shield-halved', color: blue, action: 'youth-mode' },
  { name: '举报投诉', iconClass: 'fa-flag', color: red, action: 'report' },
  { name: '联系客服', iconClass: 'fa-phone', color: green, openDocument: openSupportArticle },
]
