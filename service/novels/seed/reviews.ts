const dimensions = ['文字流畅', '描写生动', '用词精准', '节奏把控', '情感表达', '画面感']

/**
 * Returns scores between 70 and 95. They depend on the length of the text, so that the same text always gets the same
 * scores.
 */
const scoresOf = ({ length }: string) => dimensions.map((_, axis) => 70 + ((length * (axis + 3)) % 26))
const totalOf = (text: string) =>
  Math.round(scoresOf(text).reduce((sum, score) => sum + score) / dimensions.length)

const firstSentence = (text: string) => /^[^。！？]+[。！？]?/.exec(text.trim())?.[0] ?? ''

/**
 * Returns a review with the mistakes of an AI reply: the JSON is in a code block and has a comment and a trailing
 * comma.
 */
export function reviewText(text: string) {
  const review = {
    AI特征占比: 28,
    人工特征占比: 72,
    六维评分: { 当前: scoresOf(text), 维度: dimensions },
    评分等级: totalOf(text) > 82 ? 'A' : 'B+',
    综合评分: totalOf(text),
    总体评价: '气氛立得住，人物一开口就有来历。中段的环境描写稍密，读者会在那里走神。',
    优点亮点: ['对白短而有力，信息都藏在没说完的话里', '灯、水、桨声反复出现，场景有了记忆点'],
    改进建议: ['第二段的比喻可以删去一个，留下最准的那个', '主角的选择来得太顺，让他先付出一点代价'],
    网文读者评价: '开头三百字就想往下翻，结尾的钩子留得正好。',
    最终结语: '改掉中段的拖沓就可以发布。',
  }
  const json = JSON.stringify(review, null, 2).replace(/\n\}$/, ', // 以上\n}')
  return `\`\`\`json\n${json}\n\`\`\``
}

const cardOf = (text: string, summary: string, advice: string) => ({
  总体评价: summary,
  亮点金句: [firstSentence(text)],
  优化建议: [advice],
})

export function compareVersions(a: string, b: string) {
  const [winner, other] = totalOf(a) < totalOf(b) ? ['版本B', '版本A'] : ['版本A', '版本B']
  return {
    智选结论: {
      胜出版本: winner,
      综合评分: { 版本A: totalOf(a), 版本B: totalOf(b) },
      一句话点评: `${winner}的节奏更稳，人物的动机也更清楚。`,
    },
    六维评分: { 版本A: scoresOf(a), 版本B: scoresOf(b), 维度: dimensions },
    版本A点评: cardOf(a, '叙事沉得住气，细节耐读。', '开头可以再早半页进入冲突。'),
    版本B点评: cardOf(b, '语言干净，场面转换利落。', '结尾的情绪还差一口气。'),
    关键差异: ['版本A重气氛，版本B重推进', '两版的结尾停在不同的人身上'],
    最终推荐: {
      主推荐: winner,
      推荐理由: '与上一章的语气最接近，读者不会觉得换了人写。',
      备选方案: `想让节奏更快，可以借用${other}的结尾。`,
    },
  }
}
