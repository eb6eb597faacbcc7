import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import type { StyleRow } from '../rows.ts'

const colors = Object.entries({
  月白: '#d6ecf0',
  黛青: '#426666',
  绯红: '#c83c23',
  鸦青: '#424c50',
  秋香: '#d9b611',
  藕荷: '#e4c6d0',
  石榴: '#f20c00',
  竹青: '#789262',
})
const eras = ['ancient', 'vintage', 'modern', 'future', 'fantasy']
const materials = ['棉麻', '丝绸', '羊毛']

type Look = Record<string, unknown>
const effects = { style: 'none', glow: false, aura: false, animated: false, opacity: 60 }

const clothing =
  (category: string, parts: (color: string) => Look) =>
  (color: string, index: number): Look => ({
    template_type: 'clothing',
    category,
    style: '日常',
    material: materials[index % 3],
    era: eras[index % 5],
    gender_fit: 'unisex',
    base_color: color,
    transparency: 10,
    ...parts(color),
    special_effects: { ...effects, style: index % 2 ? '流光' : 'none' },
  })

const makeup =
  (category: string, parts: (color: string) => Look) =>
  (color: string): Look => ({
    template_type: 'makeup',
    category,
    ...parts(color),
    special_effects: { sparkle: false, opacity: 40 },
  })

const accessory = (color: string): Look => ({
  template_type: 'accessory',
  category: 'accessory',
  main_color: color,
  size: 40,
  count: 1,
  brooch: { applied: true, color, sheen: 70 },
})

const eye = (color: string) => ({
  eyeshadow: { color, intensity: 45 },
  eyeliner: { color: '#2b2b2b', liner_width: 20 },
  false_lashes: { applied: false, length: 30 },
})
const lip = (color: string) => ({ lipstick: { color, opacity: 70 }, lip_gloss: { applied: true, sheen: 35 } })
const cheek = (color: string) => ({ blush: { color, intensity: 30 } })

/**
 * The styles that users can choose for a character, such as clothes, hair and make-up. Each category has a list of
 * style names, the number of colours in which each of these styles exists, and a function that returns the settings
 * of a style.
 */
const wardrobe: Record<
  string,
  [names: string, colors: number, look: (color: string, index: number) => Look]
> = {
  clothing_set: [
    '渡口长衫 旗袍 雨夜风衣套装',
    5,
    clothing('set', (color) => ({
      bodice: { color, looseness: 35 },
      belt: { applied: true, color: '#5a4632', width: 20 },
    })),
  ],
  clothing_top: [
    '交领上襦 对襟短衫 立领衬衫 针织毛衣 斗篷上衣 牛仔夹克 水手服 工装背心',
    8,
    clothing('top', (color) => ({
      collar: { color, width: 30 },
      sleeves: { length: 60, looseness: 40 },
      buttons: { applied: true, color: '#8a6d3b', count: 5 },
    })),
  ],
  clothing_bottom: [
    '百褶长裙 阔腿裤 马面裙',
    5,
    clothing('bottom', () => ({ hem: { length: 70, layer_count: 2 } })),
  ],
  clothing_shoe: ['布鞋 长靴 木屐', 4, clothing('shoe', () => ({ heel_height: 20, sheen: 30 }))],
  clothing_accessory: ['玉佩 围巾 香囊 怀表', 4, accessory],
  hand_accessory: ['银镯 戒指 油灯 折扇', 4, accessory],
  hair: [
    '长发半束 齐耳短发 高马尾 双环髻',
    4,
    (color) => ({
      template_type: 'hair',
      category: 'hair',
      hair: { hair_color: color, length: 65, volume: 45, sheen: 40 },
    }),
  ],
  face_decoration: ['圆框眼镜 面纱 花钿', 4, accessory],
  full_face_makeup: [
    '戏曲妆 雪妖妆',
    4,
    makeup('full_face', (color) => ({
      base: { skin_color: '#f3d9c6', coverage: 50 },
      eye: eye(color),
      lip: lip(color),
      cheek: cheek(color),
    })),
  ],
  eyebrow_makeup: [
    '远山眉 柳叶眉 剑眉',
    3,
    makeup('eyebrow', () => ({ eyebrow: { color: '#3b2f2f', thickness: 40 } })),
  ],
  cheek_makeup: ['晒伤腮红 桃花腮红', 4, makeup('cheek', (color) => ({ cheek: cheek(color) }))],
  eye_makeup: ['烟熏眼妆 泪光眼妆', 5, makeup('eye', (color) => ({ eye: eye(color) }))],
  lip_makeup: ['咬唇妆 丝绒唇妆', 5, makeup('lip', (color) => ({ lip: lip(color) }))],
  expression: ['浅笑 沉思 惊讶 冷淡 含泪', 1, () => ({ template_type: 'expression', intensity: 50 })],
  portrait_background: [
    '江上渡口 竹林小径 旧城雨巷 灯塔黄昏 雪中客栈',
    2,
    (color) => ({ template_type: 'background', color, brightness: 60, blur: 20 }),
  ],
}

const colourVariants = ([names, count]: [names: string, colors: number, unknown]) =>
  names
    .split(' ')
    .flatMap((name) => colors.slice(0, count).map(([tone, color]) => ({ name, tone, color, count })))

export function seedStyles() {
  const styles = Object.entries(wardrobe).flatMap(([part_code, part]) =>
    colourVariants(part).map(({ name, tone, color, count }, index) => {
      const word_cost = index % 3 ? 200 * (1 + ((index * 7) % 6)) : 0
      return {
        part_code,
        name: count > 1 ? `${tone}${name}` : name,
        era: eras[index % 5],
        word_cost,
        style_type: word_cost ? ('paid' as const) : ('free' as const),
        tags: [tone, materials[index % 3]].join(','),
        style_config: JSON.stringify(part[2](color, index)),
      }
    }),
  )
  return tableOf(styles.map((style, index): StyleRow => ({ id: index + 1, ...style })))
}

const giftSources = {
  clothing_set: '新手礼包',
  clothing_top: '七日签到',
  hair: '新手礼包',
  portrait_background: '渡口灯会',
}

/** The styles that user 1 owns from the start. */
export const seedOwnStyles = (styles: Table<StyleRow>) =>
  Object.entries(giftSources).map(([part, source_name]) => ({
    user_id: 1,
    style_id: rowsOf(styles).findLast(({ part_code }) => part_code === part)!.id,
    source_name,
  }))
