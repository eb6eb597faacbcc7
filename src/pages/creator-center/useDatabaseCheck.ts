import { ref } from 'vue'
import { listOrEmpty, recordOrEmpty } from '@/api/replies'
import { creatorCenterGet } from './requests'

/**
 * Checks whether the service's database is complete: while a service is being set up, tables and columns may be
 * missing. `missingTablesText` is empty if nothing is missing, or if the check has failed.
 */
export function useDatabaseCheck() {
  const missingTablesText = ref('')

  async function checkDatabase() {
    const reply = await creatorCenterGet('check_env').catch(() => null)
    const { ok, missing_tables, missing_users_columns } = recordOrEmpty(reply?.data)
    const [tables, columns] = [missing_tables, missing_users_columns].map((names) =>
      listOrEmpty(names).join('、'),
    )
    missingTablesText.value = ok
      ? ''
      : [tables && `缺少数据表：${tables}`, columns && `users 缺少字段：${columns}`]
          .filter(Boolean)
          .join('；')
  }

  return { missingTablesText, checkDatabase }
}
