import type { Store } from '../core/call.ts'
import { picture } from '../core/pictures.ts'
import { rowsOf } from '../core/rows.ts'
import { inTurn, pick } from '../core/seeding.ts'
import { daysAgo } from '../core/times.ts'

interface Memory {
  id: number
  type: 'adventure' | 'moment' | 'story'
  title: string
  subtitle: string
  cover: string
  created_at: string
  /** By which a list can be narrowed. */
  kind: string
}

const adventures = inTurn(`
  雨夜访客 借来的伞 无人的戏台 第三盏灯 沉船上的钟 雪地里的脚印 午夜集市 会说话的井 迷路的邮差 最后一班渡船
  旧书店的地窖 月下对弈 失踪的新娘 纸人巷 风筝上的字`)

/** Three pages of adventures for whoever is asked. */
const adventuresOf = (character: number): Memory[] =>
  Array.from({ length: 45 }, (_, index) => ({
    id: character * 100 + index,
    type: 'adventure',
    title:
      index < adventures.length
        ? adventures[index]
        : `${pick(adventures, index)}·${Math.floor(index / adventures.length) + 1}`,
    subtitle: pick(['那一夜的雨下了很久', '谁也没有说破', '回来时天已经亮了'], index),
    cover: index % 3 ? picture(240, 240, `奇遇${character}-${index}`, 'landscape') : '',
    created_at: daysAgo(index * 2 + 1),
    kind: index % 3 ? 'image' : 'text',
  }))

const momentsOf = (store: Store, character: number): Memory[] =>
  rowsOf(store.moments)
    .filter(({ character_id }) => character_id === character)
    .map(({ id, content, thumb_url, created_at }) => ({
      id,
      type: 'moment',
      title: content.split(/[，。]/)[0],
      subtitle: content,
      cover: thumb_url,
      created_at,
      kind: pick(['manual', 'gugu_play', 'comic_publish'], id),
    }))

const storiesOf = (store: Store, character: number): Memory[] =>
  rowsOf(store.worldStories)
    .filter(({ id }) => id % 7 === character % 7)
    .map(({ id, title, description, cover_image }) => ({
      id,
      type: 'story',
      title,
      subtitle: description,
      cover: cover_image,
      created_at: daysAgo(id),
      kind: '',
    }))

export function memoriesOf(store: Store, character: number, type: unknown): Memory[] {
  if (type === 'adventure') return adventuresOf(character)
  return type === 'moment' ? momentsOf(store, character) : type === 'story' ? storiesOf(store, character) : []
}
