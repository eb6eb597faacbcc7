import { expect, test } from 'vitest'
import { loadingTitleFor } from './loading'

test.each([
  ['AI checks a text', 'AI 审核中，请稍候...', ['audit_novel_input', 'content_moderation']],
  ['a text or a cover is generated', '生成中，请稍候...', ['generate_cover', 'ai_generate', 'update_cover']],
  ['something is saved', '保存中，请稍候...', ['add_comment', 'Save_Outline', 'reset_password']],
  [
    'something is submitted or sent',
    '提交中，请稍候...',
    ['submit_reply', 'send_sms_code', 'report_comment'],
  ],
  ['something is deleted or the user logs in', '处理中，请稍候...', ['delete_chapter', 'login', '']],
])('while %s, the loading indicator says "%s"', (_, title, actions) => {
  for (const action of actions) expect(loadingTitleFor(action)).toBe(title)
})
