import { readUser } from '@/shell/session'
import { session } from '../session'

/** The website keeps the record of its user beside the login. */
export const isSignedIn = () => Boolean(session.token && readUser())
