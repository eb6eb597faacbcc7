import { picture } from '../../core/pictures.ts'

export const seedMemberBanners = () => ({
  events: [
    {
      title: '渡口征文',
      subtitle: '写一盏灯，赢年度会员',
      btn_text: '去投稿',
      image_url: picture(160, 160, '渡口', 'portrait'),
      link_url: '/article/23',
    },
    {
      title: '三十天日更挑战',
      subtitle: '坚持一周就有字包',
      btn_text: '去挑战',
      image_url: picture(160, 160, '日更', 'portrait'),
      link_url: '/article/24',
    },
    {
      title: '邀请好友一起写',
      desc: '双方都得2万字包',
      btn_text: '去邀请',
      link_url: '/team',
    },
    { title: '第一章点评会', subtitle: '编辑在线，读你的开头', link_url: '/article/25' },
  ] as object[],
  banners: [] as object[],
})
