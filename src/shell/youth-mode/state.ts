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
  isOwnerLoggedIn: boolean
  /** Whether the settings of the service are used. If false, the settings that are stored on the device are used. */
  usesServerSettings: boolean
  on: boolean
  /** Whether the database of the service is ready to store a guardian's settings. If not, `databaseProblem` says why. */
  isDatabaseReady: boolean
  databaseProblem: string
  missingTables: string[]
  missingColumns: string[]
  hasPassword: boolean
  /** Whether a guardian's phone number is bound to the account. */
  hasGuardian: boolean
  guardianPhone: string
  enabledAt: number
  /** How long the app may be used each day; 0 means no limit. */
  dailyLimitMinutes: number
  /**
   * Minutes that a guardian has added for today while youth mode used the settings on the device. If the service adds
   * minutes, it raises `dailyLimitMinutes` instead.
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
  maxPasswordFailures: number
  pwdMinLength: number
  promptHideDays: number
  isPromptOpen: boolean
  isExitFormOpen: boolean
  isGuardianPanelOpen: boolean
  /** What the guardian panel shows first: the password check or the password reset. */
  firstGuardianView: 'auth' | 'reset'
  blocked: boolean
  blockReason: BlockReason
  /**
   * Whether the user can read how to contact customer service although the app is blocked. This is for guardians who
   * have forgotten their password.
   */
  canReadSupport: boolean
}

export const initialState = (): YouthModeState => ({
  loaded: false,
  isOwnerLoggedIn: false,
  usesServerSettings: true,
  on: false,
  isDatabaseReady: true,
  databaseProblem: '',
  missingTables: [],
  missingColumns: [],
  hasPassword: false,
  hasGuardian: false,
  guardianPhone: '',
  enabledAt: 0,
  dailyLimitMinutes: 60,
  extraMinutes: 0,
  usedSeconds: 0,
  leftSeconds: -1,
  totalSeconds: 0,
  curfewEnabled: true,
  curfewActive: false,
  curfewStart: '22:00',
  curfewEnd: '06:00',
  ageBand: 12,
  maxPasswordFailures: 5,
  pwdMinLength: 6,
  promptHideDays: 7,
  isPromptOpen: false,
  isExitFormOpen: false,
  isGuardianPanelOpen: false,
  firstGuardianView: 'auth',
  blocked: false,
  blockReason: '',
  canReadSupport: false,
})

/** The state has a file of its own, because the first page needs it before the rest of youth mode is loaded. */
export const youthModeState = reactive(initialState())
