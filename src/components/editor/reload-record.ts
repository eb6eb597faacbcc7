import { API_BASE } from '@/api/origin'
import { bearerAuthHeader, plainHttp } from '@/api/plain-http'
import type { Id } from '@/api/records/reply'
import { isSuccess, nonEmptyRecord } from '@/api/replies'

/**
 * Loads a novel's chapter (`chapter.php`) or a short story (`novel.php`) again while its editor is open. If the login
 * has expired, the login page does not open, because the user may be typing. It opens when they save.
 */
export async function reloadRecord<Stored extends object>(file: string, id: Id): Promise<Stored> {
  const url = `${API_BASE}/${file}?action=detail`
  const reply = await plainHttp.get<Stored>(url, { params: { id }, headers: bearerAuthHeader() })
  const record = nonEmptyRecord(reply.data)
  if (!isSuccess(reply) || !record) throw reply
  return record
}
