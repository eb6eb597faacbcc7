import type { Table } from './rows.ts'

export interface Quote {
  user_id: number
  file: string
  action: string
  body: string
  words: number
}

/** A picture that is being drawn. */
export interface ImageTaskRow {
  id: number
  user_id: number
  type: 'map' | 'portrait'
  /** Whom or what it shows. */
  subject_id: number
  words: number
  /** Looks that still find it running. */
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
  /** After how many looks a picture is drawn. */
  imageTaskPolls: 2,
  /** Why none can be drawn at the moment. */
  imageTaskFailure: '',
  uploads: {} as Record<string, Upload>,
  /** Milliseconds between the events of a stream, and the characters of each. */
  stream: { pause: 20, step: 12 },
  /** What the update check answers; the package and its digest are real. */
  release: {
    has_update: false,
    update_type: 'wgt',
    latest_version: '1.3.0',
    update_log: '编辑器的打开速度提升100%\n修复若干已知问题',
    md5: undefined as string | undefined,
  },
})
