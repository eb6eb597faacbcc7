import { readUser } from '@/shell/session'
import { session } from '../session'

/**
 * Whether a user is signed in on the website. It stores the login and the record of the user separately, and either
 * may be missing.
 */
export const isSignedIn = () => Boolean(session.token && readUser())
