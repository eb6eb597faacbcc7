import { withoutLogin, type Endpoint } from '../../core/call.ts'
import { rowsOf } from '../../core/rows.ts'

/** Returns the newest article in the section for announcements, which the app shows as a notice. */
export const announcements: Endpoint = {
  latest: withoutLogin(({ store }) => {
    const article = rowsOf(store.articles).find(({ section }) => section === 'announcement')
    if (!article) return { success: true, data: null }
    const { id, title, cover_image } = article
    return { success: true, data: { title, cover_image, article_id: id } }
  }),
}
