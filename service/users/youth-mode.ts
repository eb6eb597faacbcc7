/** The youth mode of one user: its settings, and how long the user was online. */
export interface YouthMode {
  on: boolean
  password: string
  guardian_phone: string
  enabled_at: number
  /** Minutes a day; 0 means that there is no limit. */
  daily_limit: number
  curfew: boolean
  curfew_start: string
  curfew_end: string
  age_band: number
  /** The day for which `used_seconds` and `extra_minutes` count. On the next day both start at 0 again. */
  day: string
  used_seconds: number
  extra_minutes: number
  total_seconds: number
  failures: number
  locked_until: number
  prompt_hidden_until: number
  /**
   * Logged when youth mode is switched on or off, when a wrong password is entered, and when the app reports an
   * event, such as a used-up time limit. The newest entry comes first.
   */
  logs: { action: string; detail: string; time_text: string }[]
}

export const newYouthMode = (): YouthMode => ({
  on: false,
  password: '',
  guardian_phone: '',
  enabled_at: 0,
  daily_limit: 60,
  curfew: true,
  curfew_start: '22:00',
  curfew_end: '06:00',
  age_band: 12,
  day: '',
  used_seconds: 0,
  extra_minutes: 0,
  total_seconds: 0,
  failures: 0,
  locked_until: 0,
  prompt_hidden_until: 0,
  logs: [],
})
