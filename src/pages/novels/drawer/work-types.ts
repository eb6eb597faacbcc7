import { sensitiveTextCheck, namingChecks, type Check } from '@/components/creation/checks'
import { workFields, type CreationForm } from '@/components/creation/creation-form'
import { shortStoryBody, type ShortStoryForm } from '@/components/creation/story/short-story'

/**
 * The differences between creating a novel and creating a short story: how the input is checked, and what is sent.
 */
export const workTypes = {
  long: {
    checks: ({ title, author_name, template_id }: CreationForm): Check[] => [
      [!title.trim(), '请输入小说名称'],
      [!author_name.trim(), '请输入作者名称'],
      [!template_id, '请选择模板'],
    ],
    body: (form: CreationForm, story: ShortStoryForm) => ({
      ...workFields(form),
      category: form.category,
      sub_category: form.subCategory,
      is_short: 0,
      ...story,
    }),
    failedText: '创建失败，请重试',
  },
  short: {
    checks: (form: CreationForm, story: ShortStoryForm): Check[] => [
      ...namingChecks(form),
      sensitiveTextCheck('创作思路', form.idea),
      sensitiveTextCheck('故事背景', story.story_background),
      sensitiveTextCheck('故事情节', story.main_plot),
      // Only the names are checked. AI may have written other fields that the form does not show, and the user could
      // not correct those.
      ...[...story.protagonists, ...story.supportings].map(({ name }) =>
        sensitiveTextCheck('角色名称', name),
      ),
    ],
    body: shortStoryBody,
    failedText: '创建失败',
  },
}
