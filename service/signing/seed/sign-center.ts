/**
 * Supplies the settings and texts that get_sign_center_config returns as they are. Each call
 * builds a new object, so changes to one store's settings do not reach another, while the
 * agreement text is a shared constant. The modules have a common frame of key, title and subtitle,
 * but the fields of their items depend on the key: the comparison has a free and a signed value
 * under the columns in extra, and the questions have q and a. The contract title is also read by
 * contractOf, so it appears on the author's contract too.
 */
const agreement = `一、授权内容
你同意平台将姓名、身份证号、银行卡号与银行预留手机号提交给核验机构，用于确认签约人身份。

二、使用范围
上述信息只用于身份核验、电子合同签署与稿费结算，不作其他用途。

三、收款账户
通过核验的银行卡将作为稿费收款账户。如需更换，请联系平台客服重新核验。

四、保存与撤回
信息加密保存。合同终止并结清稿费后，你可以申请删除。`

/** The settings of the sign centre, and its texts about the benefits and steps of a contract. */
export const seedSignCenter = () => ({
  config: {
    enabled: true,
    ready: true,
    not_ready_reason: '',
    test_mode: false,
    cooldown_days: 3,
    valid_days: 7,
    contract_title: '作者签约协议',
    agreement_title: '签约实名认证与稿费结算授权书',
    agreement_content: agreement,
  } as Record<string, unknown>,
  modules: [
    {
      module_key: 'benefits',
      title: '签约权益',
      subtitle: '签约后即刻生效',
      items: [
        { icon: 'wallet', title: '稿费分成', desc: '章节收入按月结算到账', tag: '核心' },
        { icon: 'trend', title: '推荐曝光', desc: '作品优先进入编辑推荐' },
        { icon: 'shield', title: '版权保护', desc: '侵权线索由平台协助取证' },
        { icon: 'gift', title: '签约礼包', desc: '每月赠送创作字包' },
      ],
    },
    {
      module_key: 'compare',
      title: '签约前后对比',
      subtitle: '同样的创作，不同的回报',
      items: [
        { title: '章节发布', free: '仅草稿', signed: '公开连载', highlight: 1 },
        { title: '收入分成', free: '—', signed: '最高 70%', highlight: 1 },
        { title: '责任编辑', free: '—', signed: '一对一' },
      ],
      extra: { columns: ['权益项', '未签约', '已签约'] },
    },
    {
      module_key: 'advantages',
      title: '为什么在这里签约',
      subtitle: '流程清楚，条款简短',
      items: [
        { icon: 'doc', title: '全程线上', desc: '从申请到签署都在手机上完成' },
        { icon: 'clock', title: '审核及时', desc: '资质审核一般在三个工作日内完成' },
      ],
    },
    {
      module_key: 'steps',
      title: '签约流程',
      subtitle: '五步成为签约作者',
      items: [
        { title: '完成作品', desc: '漫画作品通过平台审核' },
        { title: '提交申请', desc: '在本页提交签约申请' },
        { title: '实名与收款', desc: '核验身份并确认收款银行卡' },
        { title: '电子签署', desc: '在签署页完成电子合同' },
      ],
    },
    {
      module_key: 'faq',
      title: '常见问题',
      subtitle: '',
      items: [
        { q: '签约后作品版权归谁？', a: '著作权始终归作者所有，平台获得约定范围内的使用权。' },
        { q: '稿费什么时候到账？', a: '每月 10 日结算上月收入，三个工作日内转入收款银行卡。' },
        { q: '可以解约吗？', a: '合同期内双方协商一致即可解约，已结算的稿费不受影响。' },
      ],
    },
  ],
})
