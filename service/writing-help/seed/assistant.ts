const directions = `### 方向一：先压后扬
**核心**：沈渡假装没有认出信封上的字迹，把船客留到天亮。
- 代价：他要对苏晴撒第一个谎。
- 转折：天亮时，船客先说出了他的名字。

### 方向二：让灯先灭
**核心**：守了十年的灯在这一夜熄灭，渡口第一次漆黑。
- 代价：下游的船队失去方向，有人会因此受伤。
- 转折：灯是苏晴熄的，她看见了船上的旗。

### 方向三：换一双眼睛
**核心**：从老船工的视角写这一夜，读者先于沈渡知道真相。
- 代价：主角的秘密提前揭开一半。
- 转折：老船工决定不说。`

const review = `# 审查结论
这段的气氛成立，节奏在中间慢了下来。

# 1. 动作与心理重复
**原文**：他握紧了桨，心里很紧张。
**问题**：动作已经说明了心情。
**建议**：删去后半句，把停顿留给桨声。

# 2. 对白没有推动信息
**原文**：“你来了。”“嗯，我来了。”
**建议**：让第二句带出来人的目的。`

const research = `# 驿站如何传递公文
明代以马递、步递分送公文，紧急的日行三百里以上[1]。急递铺每十里一铺，铺兵接力[2]。

# 可以写进故事的细节
- 凭证：驰驿要有勘合，写明人数与马匹[1]。
- 声音：铺兵腰系铜铃，夜里举火把，前铺闻铃即备[2]。

# 参考资料
[1](https://history.example/post) [2](https://archive.example/runners)`

const continuity = `# 称呼前后不一
- 位置：第 23 章与本章
- 问题：老船工前一章叫他“小沈”，这里改成了“沈大人”。
- 建议：若是有意疏远，补一个停顿。

# 伤在哪只手
- 位置：本章开头
- 问题：上一章伤的是左手，这里左手提灯。
- 建议：换成右手，或写出疼。`

const clues = `# 匿名信
- 现状：第 3 章出现，尚未揭晓寄信人。
- 建议：本章让苏晴认出纸张的产地。

# 铜铃
- 现状：第 12 章提过一次。
- 建议：在渡口的夜里再响一次，下一章回收。`

const storyReview = `# 入戏偏晚
- 位置：前六百字
- 建议：把敲门声提到第一段。

# 转折铺垫不足
- 位置：结尾前
- 建议：在中段让读者先看见那枚铜铃。`

const endings = `# 方案一：灯还亮着
- 做法：她把信烧了，却替他守到天亮。

# 方案二：船没有靠岸
- 做法：读者听见桨声远去，门一直开着。`

export const assistantTexts: Record<string, string> = {
  options: directions,
  selection_review: review,
  research,
  continuity,
  clue_plan: clues,
  short_review: storyReview,
  short_ending: endings,
}

export const researchSources = [
  { id: 1, url: 'https://history.example/post', title: '明代驿传制度概说', source: '史料选读' },
  { id: 2, url: 'https://archive.example/runners', title: '急递铺与铺兵', source: '地方志资料库' },
]
