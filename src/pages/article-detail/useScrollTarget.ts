import { useEventListener, useResizeObserver, useTimeoutFn } from '@vueuse/core'
import { nextTick, useTemplateRef } from 'vue'
import { usePage } from '@/platform/page-hooks'

/**
 * Leads the reader to an element as soon as it is there, and stays with it while the pictures above it arrive. A touch
 * ends that. `contentRef` names the element that grows with them.
 */
export function useScrollTarget(contentRef: string) {
  const { find, root } = usePage()
  let target = ''

  const release = () => void (target = '')
  const { start: releaseSoon } = useTimeoutFn(release, 1500, { immediate: false })
  useEventListener(root, ['pointerdown', 'wheel'], release, { passive: true })

  function follow() {
    const element = target && find(`#${target}`)
    if (!element || !root.value) return
    const screen = root.value.clientHeight
    const distance = element.getBoundingClientRect().top
    // The whole way would take long, and load every picture on it.
    if (Math.abs(distance) > 2 * screen) root.value.scrollTop += distance - Math.sign(distance) * screen
    element.scrollIntoView({ behavior: 'smooth' })
    releaseSoon()
  }
  useResizeObserver(useTemplateRef<HTMLElement>(contentRef), follow)

  return (element: string) => {
    target = element
    void nextTick(follow)
  }
}
