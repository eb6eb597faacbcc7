import { listOrEmpty, recordOrEmpty } from '@/api/replies'

interface GuideEntry {
  label: string
  text: string
  amount: number | string
}

export interface GrowthGuide {
  exp: GuideEntry[]
  points: GuideEntry[]
  income: GuideEntry[]
  notes: string[]
}

function readEntry(value: any): GuideEntry {
  if (typeof value !== 'object') return { label: String(value), text: '', amount: 0 }
  const { label, name, title, text, value_text, exp, value: given } = value
  return {
    label: label || name || title || '',
    text: text || value_text || String(given ?? ''),
    amount: exp ?? given ?? 0,
  }
}

export function readGuide(data: any): GrowthGuide {
  const { exp, points, income, notes } = recordOrEmpty(data.guide ?? data)
  const [expEntries, pointsEntries, incomeEntries] = [exp, points, income].map((entries) =>
    listOrEmpty(entries).map(readEntry),
  )
  return { exp: expEntries, points: pointsEntries, income: incomeEntries, notes: listOrEmpty(notes) }
}
