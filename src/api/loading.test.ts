import { expect, test } from 'vitest'
import { loadingTitleFor } from './loading'

test.each([
  ['AI 审核中，请稍候...', ['audit_novel_input', 'content_moderation']],
  ['生成中，请稍候...', ['generate_cover', 'ai_generate', 'update_cover']],
  ['保存中，请稍候...', ['add_comment', 'Save_Outline', 'reset_password']],
  ['提交中，请稍候...', ['submit_reply', 'send_sms_code', 'report_comment']],
  ['处理中，请稍候...', ['delete_chapter', 'login', '']],
])('the loading indicator says "%s" during requests such as %j', (title, actions) => {
  for (const action of actions) expect(loadingTitleFor(action)).toBe(title)
})
