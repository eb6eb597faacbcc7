/*
 * Turns compact seeds of works into the rows of novels, chapters and volumes. The position of a
 * work in the joined list gives its novel id, its owner and its age, and other seeds look up its
 * people by that id, so inserting or moving a work shifts all of these. Works with chapters get an
 * outline and chapter rows, while short stories get their text and plot by title. The first work
 * alone has volumes, prepared opening chapters and findings.
 */
import { picture } from '../../core/pictures.ts'
import { composeProse, type People } from '../../core/prose.ts'
import { tableOf } from '../../core/rows.ts'
import { daysAgo } from '../../core/times.ts'
import { newChapter } from '../chapters.ts'
import type { ChapterRow, NovelRow, VolumeRow } from '../rows.ts'
import { findingsOf } from './findings.ts'
import { openingChapters } from './opening.ts'
import { emptyStoryParts, storyPartsOf } from './short-stories.ts'

interface WorkSeed extends People {
  title: string
  gender: 'male' | 'female'
  template: number
  chapters: number
  short?: true
}

const work = (
  title: string,
  gender: WorkSeed['gender'],
  template: number,
  chapters: number,
  hero: string,
  friend: string,
): WorkSeed => ({ title, gender, template, chapters, hero, friend })

/**
 * A short story has no chapters, so seedChapters adds no rows for it and its outline stays empty.
 * Template 6 must remain the one for short stories in the list of system templates.
 */
const short = (title: string, gender: WorkSeed['gender'], hero: string, friend: string): WorkSeed => ({
  ...work(title, gender, 6, 0, hero, friend),
  short: true,
})

/** The works of user 1, enough for three pages of the list. */
const worksOfFirstUser = [
  work('长夜渡', 'male', 1, 24, '沈渡', '顾临舟'),
  work('青瓦巷十三号', 'female', 4, 12, '林知夏', '许沉舟'),
  short('最后一班渡轮', 'female', '阿满', '船长'),
  work('剑冢无碑', 'male', 2, 18, '陆沉', '白无咎'),
  work('星海拾荒人', 'male', 3, 9, '洛川', '七号'),
  work('锦书难托', 'female', 5, 15, '苏锦', '谢明渊'),
  short('借火', 'male', '老魏', '陌生人'),
  work('山海市舶司', 'male', 2, 7, '陈泊', '鲛娘'),
  work('隔壁的天文学家', 'female', 4, 6, '叶声', '周野'),
  work('废土食堂', 'male', 3, 8, '老胡', '小麦'),
  short('第七个雪人', 'female', '念念', '外婆'),
  work('大理寺夜值录', 'male', 1, 11, '裴照', '崔小满'),
  work('糖水铺的秋天', 'female', 4, 5, '阮梨', '江屿'),
  work('问鼎从种田开始', 'male', 2, 10, '赵大有', '柳先生'),
  short('失物招领处', 'male', '方寻', '女孩'),
  work('公主她不想登基', 'female', 5, 9, '昭宁', '裴衍'),
  work('雾都修表匠', 'male', 1, 4, '维恩', '艾琳'),
  work('月球背面来信', 'male', 3, 6, '程远', '控制台'),
  short('灯塔值班日志', 'male', '守塔人', '海鸥'),
  work('南风知我意', 'female', 4, 3, '沈意', '顾南风'),
  work('镇妖司临时工', 'male', 2, 5, '王小二', '黑猫'),
  work('将军请自重', 'female', 5, 4, '云筝', '萧策'),
  short('一封没有寄出的信', 'female', '她', '他'),
  work('最后的图书管理员', 'male', 3, 2, '季安', '编号九'),
  work('未命名的新故事', 'male', 1, 0, '我', '你'),
]

/**
 * These follow the 25 works of user 1, so their novel ids run from 26 to 29.
 */
const worksOfSecondUser = [
  work('梧桐深处', 'female', 4, 6, '青禾', '陆言'),
  short('半盏灯', 'female', '阿灯', '书生'),
  work('南柯县志', 'male', 1, 8, '温言', '老县令'),
  work('逆光而行', 'male', 3, 3, '江北', '队长'),
]

const works = [...worksOfFirstUser, ...worksOfSecondUser]

export const outlineOf = ({ hero, friend }: People) =>
  `故事背景设定：\n大江在这里拐了一个弯，留下一座靠渡船为生的小镇。镇上的人相信，凡是被河水带走的东西，总有一天会被送回来。${hero}离开三年后重返故地，发现所有人都忘记了他，只有${friend}还记得。\n\n` +
  `故事主要情节：\n第一幕，${hero}收到一封落款为“明天”的信，信上的名字接连应验。第二幕，他与${friend}追查旧案，发现当年的沉船另有隐情。第三幕，两人各守着一半真相，必须有一个人先放手，小镇才能等来天亮。\n\n` +
  `亮点&简介：\n一封来自明天的信，一座没有人记得他的小镇。${hero}要赶在名字写满之前，找到那个执笔的人。`

/**
 * The answers are stored as a JSON string. The keys are the same whichever template the work uses,
 * and chapter_count is 200 however many chapters are seeded.
 */
const templateAnswers = (seed: WorkSeed) =>
  JSON.stringify({
    chapter_count: 200,
    主角姓名: seed.hero,
    主角身份: '归来的旧人',
    故事基调: '克制、悬疑、带一点温情',
    核心冲突: `${seed.hero}与${seed.friend}之间没有说出口的旧事`,
  })

/**
 * Takes the position, which starts at 0, and not the novel id: position 24 belongs to user 1 and
 * position 25 to user 2.
 */
const owner = (index: number) => (index < worksOfFirstUser.length ? 1 : 2)

/**
 * Takes the novel id, which starts at 1, so id 3 reads works[2] and gives 阿满 and 船长. An id without
 * a work gets the names of the first work, so callers need no check for undefined.
 */
export const peopleOf = (novelId: number): People => works[novelId - 1] ?? { hero: '沈渡', friend: '顾临舟' }

/** The first work is the newest one, the last work the oldest. */
export const seedNovels = () =>
  tableOf(
    works.map((seed, index): NovelRow => ({
      id: index + 1,
      user_id: owner(index),
      title: seed.title,
      author_name: owner(index) === 1 ? '沈听澜' : '青梧',
      cover_image: picture(600, 800, seed.title),
      is_short: seed.short ? 1 : 0,
      gender: seed.gender,
      idea: `${seed.hero}回到故乡，发现只有${seed.friend}还记得自己。`,
      outline: seed.chapters > 0 ? outlineOf(seed) : '',
      template_id: seed.template,
      template_data: templateAnswers(seed),
      created_at: daysAgo(index * 6 + 2),
      ...(seed.short ? storyPartsOf({ id: index + 1, title: seed.title }, seed) : emptyStoryParts),
    })),
  )

/**
 * Chapters are flattened in the order of the works before they are numbered, so ids run on from
 * novel to novel: the first has 1 to 24, the second 25 to 36. The plot events rely on the first
 * novel coming first.
 */
export function seedChapters() {
  const chapters = works.flatMap((seed, index) =>
    Array.from({ length: seed.chapters }, (_, at) => chapterOf(seed, index + 1, at)),
  )
  return tableOf(chapters.map((chapter, index): ChapterRow => ({ ...chapter, id: index + 1 })))
}

const chapterTitles = [
  '旧灯',
  '不速之客',
  '第二个名字',
  '回声',
  '断桥',
  '雨停之前',
  '空船',
  '故人来信',
  '夜探',
  '天亮',
]

/** The lengths of the first chapters of 雾都修表匠: one is long, one exceeds most length limits, and one is empty. */
const chapterLengths = [5000, 25_000, 0]

/**
 * Here at starts at 0 and chapter_num at 1. Without a prepared opening, the title is picked by
 * novel and position, so the first chapter of novel 2 gets entry 2, 第二个名字, and neighbouring novels
 * don't all start with the same title.
 */
function chapterOf(seed: WorkSeed, novelId: number, at: number): Omit<ChapterRow, 'id'> {
  const opening = novelId === 1 ? openingChapters[at] : undefined
  // Only chapters 2 and 3 of the first novel carry findings. For the others intel is undefined,
  // and spreading undefined below adds no fields.
  const intel = novelId === 1 && at > 0 && at < 3 ? findingsOf(seed, at + 1) : undefined
  const length = seed.title === '雾都修表匠' ? chapterLengths[at] : undefined
  // A length of 0 passes through ?? and slice(0, 0) then gives an empty chapter. When length is
  // undefined, 1400 is requested and slice keeps the whole text. A prepared opening is used uncut.
  const content = opening?.text ?? composeProse(length ?? 1400, novelId + at, seed).slice(0, length)
  return newChapter({
    novel_id: novelId,
    chapter_num: at + 1,
    chapter_title: opening?.title ?? chapterTitles[(novelId + at) % chapterTitles.length],
    content,
    chapter_outline:
      opening?.outline ?? `${seed.hero}顺着线索继续追查，与${seed.friend}的分歧第一次摆到了明处。`,
    volume_id: novelId === 1 ? volumeOfChapter(at + 1) : 0,
    ...(intel && {
      final_characters_data: JSON.stringify(intel.character_result),
      foreshadow_result: JSON.stringify(intel.foreshadow_result),
      plot_line_result: JSON.stringify(intel.plot_line_result),
    }),
  })
}

/**
 * Returns the volume of a chapter in the first novel. The last volume has only one chapter, and the last two chapters
 * belong to no volume.
 */
function volumeOfChapter(chapter: number) {
  if (chapter > 22) return 0
  // This test has to come before the next one, which would put chapter 22 in volume 2. That leaves
  // chapters 1 to 10 for volume 1 and 11 to 21 for volume 2.
  if (chapter === 22) return 3
  return chapter > 10 ? 2 : 1
}

/**
 * The ids are the numbers that volumeOfChapter returns, so both must change together.
 */
export const seedVolumes = () =>
  tableOf<VolumeRow>([
    { id: 1, novel_id: 1, volume_name: '第一卷 归舟' },
    { id: 2, novel_id: 1, volume_name: '第二卷 沉灯' },
    { id: 3, novel_id: 1, volume_name: '第三卷 未名' },
  ])
