import type { Table } from './rows.ts'

/** A price that was quoted. It is valid only for the same user, action and body. */
export interface Quote {
  user_id: number
  file: string
  action: string
  body: string
  credits: number
}

/** A picture that AI draws. The app asks for its state until it is done. */
export interface ImageTaskRow {
  id: number
  user_id: number
  type: 'map' | 'portrait'
  /** The id of the world or character in the picture. */
  subject_id: number
  /** The price of the picture, which is refunded if the picture cannot be drawn. */
  credits: number
  /**
   * How many more times the app is told that the picture is not done yet. This simulates the time that drawing takes.
   */
  polls: number
  state: 'running' | 'done' | 'failed'
}

interface Upload {
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

export const coreTables = () => ({
  quotes: {} as Record<string, Quote>,
  imageTasks: {} as Table<ImageTaskRow>,
  /** How many times the app is told that a new picture is not done yet. */
  imageTaskPolls: 2,
  /** Set by tests: the reason why no picture can be drawn. Empty if pictures can be drawn. */
  imageTaskFailure: '',
  uploads: {} as Record<string, Upload>,
  /**
   * How a text that AI writes is streamed: `pause` is the time between two events in milliseconds, `step` the number
   * of letters in each event.
   */
  stream: { pause: 20, step: 12 },
  /** The reply to the update check. `md5` is computed from the update package unless a test sets it. */
  release: {
    has_update: false,
    update_type: 'wgt',
    latest_version: '1.3.0',
    update_log: '编辑器的打开速度提升100%\n修复若干已知问题',
    md5: undefined as string | undefined,
  },
})
