import { address, get, post, noLoadingIndicator, anyFields, fieldsOf } from '../call-builders'
import type { TeamInfo, TeamLevel } from '../records/invite'
import type { CursorPage, Id, PageLimitQuery, ListPage } from '../records/reply'
import type { SignCenterConfig, SignContract, SignStatus, VerifyStatus } from '../records/signing'
import type {
  BankCard,
  ChirpLedgerEntry,
  PurchaseRecord,
  WithdrawalRequest,
  WithdrawalRecord,
  WordLogEntry,
} from '../records/wallet'
import { serviceClient } from '../service-client'

interface NewBankCard {
  bank_name: string
  card_number: string
  card_holder: string
  /** The phone number that the bank has stored for this card. */
  phone: string
  branch?: string
}

interface Identity {
  real_name: string
  id_card: string
  bank_card: string
  bank_phone: string
  agree: number
}

export const walletCalls = {
  getSignCenterConfig: get<SignCenterConfig>('sign_center.php', 'get_sign_center_config')(),
  getMySignStatus: get<SignStatus>('sign_center.php', 'get_my_sign_status')(),
  listMyContracts: get<ListPage<SignContract>>('sign_center.php', 'list_my_contracts')(),
  applySign: post<{ message?: string; need_sign?: boolean | number }>(
    'sign_center.php',
    'apply_sign',
  )(() => ({})),
  getSignLink: post<{ url?: string }>('sign_center.php', 'get_sign_link')(() => ({})),
  getContractDownload: post<{ url?: string }>(
    'sign_center.php',
    'get_contract_download',
  )(fieldsOf<{ contract_id: Id }>()),
  syncSignStatus: post<SignStatus>('sign_center.php', 'sync_sign_status')(() => ({})),
  /**
   * Checks again and again whether the contract is signed, while the page waits for the signature. There is no
   * loading indicator, because it would block the page during each check.
   */
  pollSignStatus: post<SignStatus>('sign_center.php', 'sync_sign_status', noLoadingIndicator)(() => ({})),
  getVerifyStatus: get<VerifyStatus>('realname_verify.php', 'get_verify_status')(),
  submitBank4: post<VerifyStatus>('realname_verify.php', 'submit_bank4')(fieldsOf<Identity>()),
  getSettleInfo: get('realname_verify.php', 'get_settle_info')(),
  getTeamInfo: get<TeamInfo>('team.php', 'info')(),
  getTeamLevels: get<TeamLevel[]>('team.php', 'levels')(),
  withdraw: post('team.php', 'withdraw')(anyFields),
  getTransactions: get('transaction.php', 'list')(),
  getBankCards: get<BankCard[]>('wallet.php', 'bank_cards')(),
  bindBankCard: post('wallet.php', 'bind_bank_card')(fieldsOf<NewBankCard>()),
  createWithdrawal: post('wallet.php', 'create_withdrawal')(fieldsOf<WithdrawalRequest>()),
  getWithdrawals: get<ListPage<WithdrawalRecord>>('wallet.php', 'withdrawals')(fieldsOf<PageLimitQuery>()),
  getPurchaseRecords: get<ListPage<PurchaseRecord>>(
    'wallet.php',
    'purchase_records',
  )(fieldsOf<PageLimitQuery>()),
  getWordLogs: get<ListPage<WordLogEntry>>('wallet.php', 'word_logs')(fieldsOf<PageLimitQuery>()),
  withdrawalPolicy: get<{ minimum_amount?: number | string }>('withdraw_verification.php', 'policy')(),
  precheckWithdrawal: post<{ requires_verification?: boolean | number }>(
    'withdraw_verification.php',
    'precheck',
  )(fieldsOf<WithdrawalRequest>()),
  verifyWithdrawal: post(
    'withdraw_verification.php',
    'verify',
  )(fieldsOf<WithdrawalRequest & { id_card: string }>()),
  getChirpBalance: get<{ available?: number | string }>('chirp_wallet.php', 'balance')(),
  getChirpLedger: (filter: string, cursor = '') =>
    serviceClient.get<CursorPage<ChirpLedgerEntry>>(
      address('chirp_wallet.php', '', { filter, before: cursor || null }),
    ),
}
