import { reactive } from 'vue'

export type BlockReason = 'curfew' | 'limit' | ''

export interface YouthModeState {
  /**
   * Whether the status has been loaded, or has taken too long. The offer to turn youth mode on does not appear before
   * that.
   */
  loaded: boolean
  /**
   * Whether the user is signed in with the account for which youth mode was turned on. Only then can the service
   * check the guardian's password.
   */
  loggedIn: boolean
  /** Whether the settings of the service are used. If false, the settings that are stored on the device are used. */
  serverSynced: boolean
  on: boolean
  /** Whether the database of the service is ready to store a guardian's settings. If not, `structHint` says why. */
  structOk: boolean
  structHint: string
  missingTables: string[]
  missingColumns: string[]
  hasPassword: boolean
  /** Whether a guardian's phone number is bound to the account. */
  guardianSet: boolean
  guardianPhone: string
  enabledAt: number
  /** How long the app may be used each day; 0 means no limit. */
  dailyLimit: number
  /**
   * Minutes that a guardian has added for today while youth mode used the settings on the device. If the service adds
   * minutes, it raises `dailyLimit` instead.
   */
  extraMinutes: number
  /** Seconds for which the app was used today. */
  usedSeconds: number
  /** Seconds for which the app can still be used today; -1 if there is no limit. */
  leftSeconds: number
  /** Seconds for which the app was used on all days together. */
  totalSeconds: number
  curfewEnabled: boolean
  curfewActive: boolean
  curfewStart: string
  curfewEnd: string
  /** The age for which content has to be suitable, such as 12. */
  ageBand: number
  maxFail: number
  pwdMinLength: number
  promptHideDays: number
  showPrompt: boolean
  showExit: boolean
  showGuardian: boolean
  /** What the guardian panel shows first: the password check or the password reset. */
  guardianPanel: 'auth' | 'reset'
  blocked: boolean
  blockReason: BlockReason
  /**
   * Whether the user can read how to contact customer service although the app is blocked. This is for guardians who
   * have forgotten their password.
   */
  serviceGrace: boolean
}

export const initialState = (): YouthModeState => ({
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

/** The state has a file of its own, because the first page needs it before the rest of youth mode is loaded. */
export const minorModeState = reactive(initialState())
