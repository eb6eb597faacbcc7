import { eraDimensions, worldOptions } from '../worlds/seed/catalogues.ts'

/**
 * The filter options of each field. In the lists below they are written as `value:label`, or as one word if both are
 * the same.
 */
type Choices = Record<string, { value: string; label: string }[]>

const parseChoices = (text: string): Choices =>
  Object.fromEntries(
    text
      .trim()
      .split('\n')
      .map((line) => {
        const [key, ...options] = line.trim().split(/\s+/)
        const pairs = options.map((option) => option.split(':'))
        return [key, pairs.map(([value, label = value]) => ({ value, label }))]
      }),
  )

export const characterTraits = parseChoices(`
  era ancient:古代 modern:现代
  gender male:男 female:女 unknown:未知
  age young:少年 adult:青年 middle:中年 old:老年
  race_code human:人类 elf:精灵 demon:魔族 spirit_beast:灵兽
  occupation commoner:平民 merchant:商人 scholar:谋士 sailor:水手 healer:医者 thief:盗贼
  family_bg destitute:贫寒 common:普通 prominent:显赫 mysterious:神秘未知
  wealth penniless:赤贫 moderate:普通 wealthy:富裕
  alignment lawful:守序正义 neutral:中立务实 rebel:叛逆反抗 chaotic:混沌随性
  social loner:孤僻独处 cautious:谨慎交友 leader:领袖气场
  intellect intuitive:直觉感性 analytical:理性分析 genius:天才怪咖
  motivation revenge:复仇执念 protect:守护 truth:追求真理 freedom:追求自由
  belief atheist:无神论 nature:自然崇拜 family:家族至上
  childhood happy:幸福安稳 trauma:早期创伤 wandering:颠沛流离
  relationship single:单身自由 secret_crush:暗恋中 married:已婚稳定`)

export const traitLabel = (trait: string, code: string) =>
  characterTraits[trait]!.find(({ value }) => value === code)?.label ?? code

export const storyCategories = parseChoices(`
  primary_category 悬疑 古言 奇幻
  secondary_category 群像 单元剧 治愈 冒险`)

/** The filters for worlds have the same options as the form that creates a world. */
export const worldTraits: Choices = Object.fromEntries([
  ...eraDimensions.map(({ dim_key, options }) => [
    dim_key,
    options.map(({ option_key, option_name }) => ({ value: option_key, label: option_name })),
  ]),
  ...(['power_sources', 'power_levels', 'power_limits'] as const).map((list) => [
    list.replace('levels', 'level'),
    worldOptions[list].map(({ id, name }) => ({ value: String(id), label: name })),
  ]),
])

const ageGroup = (age: number) => (age < 20 ? 'young' : age < 36 ? 'adult' : age < 60 ? 'middle' : 'old')

const hash = (text: string) => [...text].reduce((sum, sign) => (sum * 33 + sign.charCodeAt(0)) % 1009, 7)

/**
 * Checks a row against a filter. If the row has no value for the field, one is derived from its id, so that every
 * filter finds some rows.
 */
export function hasTrait(row: { id: number; age?: number }, key: string, value: string, choices: Choices) {
  const storedValue = key === 'age' ? ageGroup(row.age!) : (row as Record<string, unknown>)[key]
  const options = choices[key] ?? []
  return (storedValue ?? options[hash(`${row.id}${key}`) % options.length]?.value) === value
}
