import { ref } from 'vue'
import { listOrEmpty, recordOrEmpty } from '@/api/replies'
import { creatorCenterGet } from './requests'

/** What the service's database lacks, while it is being set up; empty otherwise, and when nobody says so. */
export function useEnvironment() {
  const gaps = ref('')

  async function check() {
    const reply = await creatorCenterGet('check_env').catch(() => null)
    const { ok, missing_tables, missing_users_columns } = recordOrEmpty(reply?.data)
    const [tables, columns] = [missing_tables, missing_users_columns].map((names) =>
      listOrEmpty(names).join('、'),
    )
    gaps.value = ok
      ? ''
      : [tables && `缺少数据表：${tables}`, columns && `users 缺少字段：${columns}`]
          .filter(Boolean)
          .join('；')
  }

  return { gaps, check }
}
