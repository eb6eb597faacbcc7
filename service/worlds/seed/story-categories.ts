const splitAtSpaces = (text: string) => text.trim().split(/\s+/)

/** The categories by which the stories of a world can be filtered. There are more than fit on one page. */
export const worldStoryCategories = {
  primary: splitAtSpaces(`
    悬疑 古言 奇幻 都市 科幻 武侠 仙侠 历史 校园 职场 灵异 军事 竞技 童话 民国 废土 谍战 美食 萌宠 年代
    推理 西幻 轻喜剧 田园 公路`),
  secondary: splitAtSpaces(`
    群像 单元剧 治愈 冒险 成长 复仇 重逢 双线叙事 第一人称 书信体 慢热 反转 暗恋 师徒 兄妹 宿敌 寻宝 解谜
    逃亡 守城 航海 远行 归乡 旧案 失忆 替身 时间循环 平行世界 最后一天 小镇日常 深夜食堂 边境 雪夜 孤岛
    老街 手艺人 医者 信使 摆渡人 钟表匠 说书人 无名英雄 告别`),
}
