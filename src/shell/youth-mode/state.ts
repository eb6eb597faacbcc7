import { reactive } from 'vue'

export type BlockReason = 'curfew' | 'limit' | ''

export interface MinorModeState {
  /** The question of the first start waits for it: the status has come, or is too late to be waited for. */
  loaded: boolean
  /** The account whose guardian password counts is signed in. */
  loggedIn: boolean
  /** The service decides; otherwise the record on the device restricts by itself. */
  serverSynced: boolean
  on: boolean
  /** Whether the service can keep what a guardian sets; if not, why. */
  structOk: boolean
  structHint: string
  missingTables: string[]
  missingColumns: string[]
  hasPassword: boolean
  guardianSet: boolean
  guardianPhone: string
  enabledAt: number
  /** Minutes a day; 0 is no limit. */
  dailyLimit: number
  /** Added by a guardian for today alone, where the service does not keep them. */
  extraMinutes: number
  usedSeconds: number
  /** -1 without a limit. */
  leftSeconds: number
  totalSeconds: number
  curfewEnabled: boolean
  curfewActive: boolean
  curfewStart: string
  curfewEnd: string
  ageBand: number
  maxFail: number
  pwdMinLength: number
  promptHideDays: number
  showPrompt: boolean
  showExit: boolean
  showGuardian: boolean
  /** The view in which the guardian panel opens. */
  guardianPanel: 'auth' | 'reset'
  blocked: boolean
  blockReason: BlockReason
  /** The article of the customer service can be read although use is blocked. */
  serviceGrace: boolean
}

export const initialState = (): MinorModeState => ({
  loaded: false,
  loggedIn: false,
  serverSynced: true,
  on: false,
  structOk: true,
  structHint: '',
  missingTables: [],
  missingColumns: [],
  hasPassword: false,
  guardianSet: false,
  guardianPhone: '',
  enabledAt: 0,
  dailyLimit: 60,
  extraMinutes: 0,
  usedSeconds: 0,
  leftSeconds: -1,
  totalSeconds: 0,
  curfewEnabled: true,
  curfewActive: false,
  curfewStart: '22:00',
  curfewEnd: '06:00',
  ageBand: 12,
  maxFail: 5,
  pwdMinLength: 6,
  promptHideDays: 7,
  showPrompt: false,
  showExit: false,
  showGuardian: false,
  guardianPanel: 'auth',
  blocked: false,
  blockReason: '',
  serviceGrace: false,
})

/** Apart from the controller, since the first page reads it. */
export const minorModeState = reactive(initialState())
