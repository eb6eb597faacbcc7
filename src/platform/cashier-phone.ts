import { registerPlugin } from '@capacitor/core'
import type { CashierResult } from './cashier'

interface AlipayPlugin {
  pay(options: { order: string }): Promise<{ status: string; message?: string }>
}
const Alipay = registerPlugin<AlipayPlugin>('Alipay')

export async function openAlipay(signedOrder: string): Promise<CashierResult> {
  try {
    const { status, message = '' } = await Alipay.pay({ order: signedOrder })
    return { paid: status === '9000', status, message }
  } catch (error: any) {
    return { paid: false, status: String(error?.code ?? ''), message: String(error?.message ?? '') }
  }
}
