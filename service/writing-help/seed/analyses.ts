import type { FullBookAnalysisResult, SceneAnalysisResult } from '../../../src/api/records/book-analysis.ts'
import { tableOf } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import type { AnalysisRow } from '../rows.ts'

type Style = Required<Omit<SceneAnalysisResult, 'analysis_type'>>

const styles: Style[] = [
  {
    writing_style: '冷笔悬念',
    style_advantage:
      '一、开篇只给动作，不给解释，读者会自己去补那个缺口。\n二、环境描写都落在声音上，紧张感不靠形容词。\n三、每段末句留半个问题，把人推到下一段。',
    private_library_config:
      '叙述用短句，少用形容词；先写看得见的动作，再写听得见的声音。\n每三百字留一个没有答案的小问题，答案至少隔一个场景再给。',
  },
  {
    writing_style: '藏锋对白',
    style_advantage:
      '一、人物从不直接回答，话里的空隙就是关系。\n二、对白之间只插手上的动作，情绪不必说破。\n三、两个人说的是同一件事，想的却是两件事。',
    private_library_config:
      '对白每句不超过二十字；不写“愤怒地说”，改写人物手上的动作。\n重要的话只说一半，让对方替他说完。',
  },
  {
    writing_style: '慢热留白',
    style_advantage:
      '一、先让日常站稳，反常出现时才有重量。\n二、同一件旧物出现三次，每次多知道一点来历。\n三、结尾停在动作上，不做总结。',
    private_library_config:
      '开头写三件寻常小事，其中一件日后反转。\n选一件旧物贯穿全篇；段落结尾不用抒情句。',
  },
]

/** Returns an example analysis. The same text always gets the same one. */
export const analysedScene = (content: string, analysis_type: string): SceneAnalysisResult => ({
  analysis_type,
  ...styles[(content.length + analysis_type.length) % styles.length]!,
})

export const analysedBook = (title: string, author: string): FullBookAnalysisResult => ({
  book_info: { title, author },
  creation_thinking: `《${title}》先定一个谁都不肯先说出口的秘密，再让每个人物守着其中一角。故事不是往前找答案，而是让藏答案的人一个个走到灯下。`,
  template_setting: {
    genre: '悬疑成长',
    style: '克制、短句、多留白',
    tone: '冷开头，暖收尾',
    target_audience: '喜欢慢热反转的读者',
  },
  story_background: '一座靠渡口吃饭的小城，大桥通车在即，旧行当和旧恩怨都只剩最后一个冬天。',
  main_plot:
    '主角回乡处理老屋，在墙里发现一本不属于这个家的账本。\n每查清一笔，就有一个熟人变得陌生。\n最后一笔账记在主角自己名下，欠的是一句道歉。',
  story_highlights: '账本每一页都是一个短故事，合起来才是全貌；反派没有恶意，只是比别人更怕被忘记。',
  popularity_reason: '章章有小结局，追读不累；人物都不完美，却都讲道理；结局温柔，适合推荐给朋友。',
})

const ideas = [
  '《守灯人的最后一课》\n\n灯塔即将改成无人值守，守灯人收到上级派来的“徒弟”，一个只待三十天的实习生。实习生每晚抄写旧日志，却发现第七本缺了整整一年。\n\n故事沿用“人人守着秘密一角”的写法：渔民、邮差、小学老师各自记得那一年里的一天。',
  '《雨季裁缝铺》\n\n老裁缝去世后，孙女在未取的衣服里找到三十二张写了名字的布条。她决定把衣服一件件送回去，每送一件，就多知道一点祖母年轻时的事。\n\n最后一件没有名字，尺寸正好是她自己的。',
  '《南站寄存处》\n\n火车站搬迁前，寄存处还剩九只无人认领的箱子。保管员按规定要打开登记，却发现每只箱子里都有同一张合影，照片上的人一次比一次少。\n\n他认出了最后留下的那个人。',
]

export const ideaByNumber = (count: number) => ideas[(count - 1) % ideas.length]!

const books = [
  ['渡口旧账', '陆听潮'],
  ['山河半卷', '叶观棋'],
  ['北城来信', '何暮'],
  ['万灯照夜', '苏见青'],
]
const dimensions = ['opening', 'dialogue', 'suspense', 'climax', 'atmosphere']

/** The history of user 1 has 24 analyses, more than one page of the list. One of the books has a saved idea. */
export const seedAnalyses = () =>
  tableOf(
    Array.from({ length: 24 }, (_, index): AnalysisRow => {
      const isBook = index % 3 === 2
      const [title, author] = books[index % books.length]!
      return {
        id: index + 1,
        user_id: 1,
        analysis_type: isBook ? 'full' : 'scene',
        book_title: isBook ? title! : '未知书名',
        created_at: hoursAgo((24 - index) * 31),
        word_cost: isBook ? 10_000 : 2000,
        result: isBook
          ? analysedBook(title!, author!)
          : analysedScene('一'.repeat(100 + index), dimensions[index % dimensions.length]!),
        imitation_thinking: index === 20 ? ideaByNumber(1) : '',
        generate_count: index === 20 ? 1 : 0,
      }
    }),
  )
