import { useEventListener } from '@vueuse/core'
import { ref } from 'vue'
import { sections, type Section } from '@/components/feed/frame/sections'
import { parseAddress } from '@/platform/address'

/** Returns the section that the website's address names, or undefined if the address belongs to another page. */
function sectionInAddress(): Section | undefined {
  const { path, query } = parseAddress(location.hash)
  if (path) return undefined
  return sections.find(({ key }) => key === query.section)?.key ?? 'recommend'
}

/**
 * The section that the front page shows. It follows the address of the website. Only the front page has sections, so
 * the address of another page does not change the section.
 */
export function useSection() {
  const section = ref(sectionInAddress() ?? 'recommend')
  useEventListener(window, 'popstate', () => (section.value = sectionInAddress() ?? section.value))
  return section
}
