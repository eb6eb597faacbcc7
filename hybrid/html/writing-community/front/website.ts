import type { Component } from 'vue'
import type { ApiReply } from '@/api/records/reply'

/** What the website provides for the front page, as properties of its window. */
interface Website {
  getBanners: () => Promise<ApiReply>
  /** A component that suggests something to write about. */
  DailyInspiration?: Component
}

export const website = window as unknown as Website
