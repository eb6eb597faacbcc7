import { address, get, post, quiet, record } from '../call-builders'
import { serviceClient } from '../service-client'

export const walletCalls = {
  getSignCenterConfig: get('sign_center.php', 'get_sign_center_config')(),
  getMySignStatus: get('sign_center.php', 'get_my_sign_status')(),
  listMyContracts: get('sign_center.php', 'list_my_contracts')(),
  applySign: post('sign_center.php', 'apply_sign')((values: object = {}) => values),
  getSignLink: post('sign_center.php', 'get_sign_link')((values: object = {}) => values),
  getContractDownload: post('sign_center.php', 'get_contract_download')(record),
  syncSignStatus: post('sign_center.php', 'sync_sign_status')((values: object = {}) => values),
  /** The same while a page waits for the signature: one slow answer must not lock it. */
  awaitSignature: post('sign_center.php', 'sync_sign_status', quiet)(() => ({})),
  getVerifyStatus: get('realname_verify.php', 'get_verify_status')(),
  submitBank4: post('realname_verify.php', 'submit_bank4')(record),
  getSettleInfo: get('realname_verify.php', 'get_settle_info')(),
  getTeamInfo: get('team.php', 'info')(),
  getTeamLevels: get('team.php', 'levels')(),
  withdraw: post('team.php', 'withdraw')(record),
  getTransactions: get('transaction.php', 'list')(),
  getBankCards: get('wallet.php', 'bank_cards')(),
  bindBankCard: post('wallet.php', 'bind_bank_card')(record),
  createWithdrawal: post('wallet.php', 'create_withdrawal')(record),
  getWithdrawals: get('wallet.php', 'withdrawals')(record),
  getPurchaseRecords: get('wallet.php', 'purchase_records')(record),
  getWordLogs: get('wallet.php', 'word_logs')(record),
  withdrawalPolicy: get('withdraw_verification.php', 'policy')(),
  precheckWithdrawal: post('withdraw_verification.php', 'precheck')(record),
  verifyWithdrawal: post('withdraw_verification.php', 'verify')(record),
  getChirpBalance: get('chirp_wallet.php', 'balance')(),
  getChirpLedger: (filter: string, cursor = '') =>
    serviceClient.get(address('chirp_wallet.php', '', { filter, before: cursor || null })),
}
