import { useEventListener, useResizeObserver, useTimeoutFn } from '@vueuse/core'
import { nextTick, useTemplateRef } from 'vue'
import { usePage } from '@/platform/page-hooks'

/**
 * Returns a function that scrolls to the element with a given id, as soon as the element exists. While pictures above
 * it load and push it down, the page scrolls again. This ends when the user touches the page, or 1.5 seconds after
 * the last time that the page has scrolled.
 *
 * `contentRef` is the name of the template ref of the element that grows while pictures load.
 */
export function useScrollTarget(contentRef: string) {
  const { find, root } = usePage()
  let targetId = ''

  const clearTarget = () => void (targetId = '')
  const { start: clearTargetSoon } = useTimeoutFn(clearTarget, 1500, { immediate: false })
  useEventListener(root, ['pointerdown', 'wheel'], clearTarget, { passive: true })

  function scrollToTarget() {
    const element = targetId && find(`#${targetId}`)
    if (!element || !root.value) return
    const screenHeight = root.value.clientHeight
    const distancePx = element.getBoundingClientRect().top
    // Smooth scrolling over a long distance would take long, and load every picture on the way. So jump close to the
    // target, and scroll smoothly only over the last screen.
    if (Math.abs(distancePx) > 2 * screenHeight)
      root.value.scrollTop += distancePx - Math.sign(distancePx) * screenHeight
    element.scrollIntoView({ behavior: 'smooth' })
    clearTargetSoon()
  }
  useResizeObserver(useTemplateRef<HTMLElement>(contentRef), scrollToTarget)

  return (elementId: string) => {
    targetId = elementId
    void nextTick(scrollToTarget)
  }
}
