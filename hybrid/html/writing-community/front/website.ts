import type { Component } from 'vue'
import type { ApiReply } from '@/api/records/reply'

/** What the website brings for the front page, beside the section OC. */
interface Website {
  getBanners: () => Promise<ApiReply>
  /** An idea for whoever wants to write. */
  DailyInspiration?: Component
}

export const website = window as unknown as Website
