import { hideLoading, showLoading } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'

const titles: [pattern: RegExp, title: string][] = [
  [/audit|moderation|check_content|sensitive/i, 'AI 审核中，请稍候...'],
  [/generate|stream|ai_|cover|portrait/i, '生成中，请稍候...'],
  [/save|update|create|add|edit|confirm|change|reset/i, '保存中，请稍候...'],
  [/submit|publish|send|report|reply|withdraw|cancel/i, '提交中，请稍候...'],
]

export const loadingTitleFor = (action: string) =>
  titles.find(([pattern]) => pattern.test(action))?.[1] ?? '处理中，请稍候...'

export const actionOf = (url: string) =>
  new URLSearchParams(url.split(/\?(.*)/s)[1] ?? '').get('action') ?? ''

/**
 * The number of running requests that show the loading indicator. All of them share one indicator, which has the
 * title of the first request.
 */
let runningRequests = 0

/** Shows the loading indicator for a request, until the returned function is called or the page is closed. */
export function startLoadingIndicator(url: string) {
  if (++runningRequests === 1) showLoading(loadingTitleFor(actionOf(url)))
  const unloadHooks = topPage()?.hooks.unload
  let isCounted = true
  const stopLoadingIndicator = () => {
    unloadHooks?.delete(stopLoadingIndicator)
    if (isCounted && --runningRequests === 0) hideLoading()
    isCounted = false
  }
  unloadHooks?.add(stopLoadingIndicator)
  return stopLoadingIndicator
}
