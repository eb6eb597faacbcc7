export const SENSITIVE_NAME_LIST = ['习近平', '毛泽东', '邓小平', '江泽民', '法轮功']

const splitWords = (text: string) => text.trim().split(/\s+/)

export const RISKY_BEHAVIOUR_WORDS = splitWords(`
  抽烟 吸烟 抽菸 抽yan 喝酒 饮酒 酗酒 喝醉 醉酒 喝jiu
  打架 斗殴 打人 施暴 被打 欺负 霸凌 欺凌 暴力 血腥 残忍 虐待 伤害 杀人 自杀 自残
  吸毒 贩毒 嗑药 毒品 赌博 赌钱 彩票
  色情 黄色 淫秽 嫖娼 卖淫 强奸 性侵 猥亵
  犯罪 违法 偷窃 抢劫 盗窃 诈骗 绑架 勒索`)

export const MINOR_IDENTITY_WORDS = splitWords(`
  小孩 儿童 孩子 幼儿 婴儿 宝宝 娃娃 少年 青少年 未成年
  学生 小学生 初中生 高中生 中学生 男童 女童 男孩 女孩 男娃 女娃
  少年犯 问题少年 不良少年`)

/**
 * A text is rejected if one of these words is followed by a risky behaviour, such as smoking. The words in
 * `MINOR_IDENTITY_WORDS` only count if an age, such as 12岁, comes before them.
 */
export const PLAIN_MINOR_WORDS = splitWords('未成年 儿童 小孩 少年 学生 孩子')
export const RISKS_AFTER_LOW_AGE = splitWords('抽烟 喝酒 打架 暴力 吸毒 赌博 色情 犯罪')
export const RISKS_AFTER_SCHOOL_CLASS = splitWords('抽烟 喝酒 打架 暴力')
