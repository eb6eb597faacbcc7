import { useEventListener, useResizeObserver, useTimeoutFn } from '@vueuse/core'
import { nextTick, useTemplateRef } from 'vue'
import { usePage } from '@/platform/page-hooks'

/**
 * Returns a function that scrolls to the element with a given id, as soon as the element exists. While pictures above
 * it load and push it down, the page scrolls again. This ends when the user touches the page.
 *
 * `contentRef` is the name of the template ref of the element that grows while pictures load.
 */
export function useScrollTarget(contentRef: string) {
  const { find, root } = usePage()
  let target = ''

  const clearTarget = () => void (target = '')
  const { start: clearTargetSoon } = useTimeoutFn(clearTarget, 1500, { immediate: false })
  useEventListener(root, ['pointerdown', 'wheel'], clearTarget, { passive: true })

  function scrollToTarget() {
    const element = target && find(`#${target}`)
    if (!element || !root.value) return
    const screen = root.value.clientHeight
    const distance = element.getBoundingClientRect().top
    // Scrolling smoothly over a long distance would take long, and load every picture on the way. So jump to one
    // screen before the target first.
    if (Math.abs(distance) > 2 * screen) root.value.scrollTop += distance - Math.sign(distance) * screen
    element.scrollIntoView({ behavior: 'smooth' })
    clearTargetSoon()
  }
  useResizeObserver(useTemplateRef<HTMLElement>(contentRef), scrollToTarget)

  return (element: string) => {
    target = element
    void nextTick(scrollToTarget)
  }
}
