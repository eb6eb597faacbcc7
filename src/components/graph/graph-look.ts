import type { Options } from 'vis-network/esnext'
import { labelOf } from './name-label'
import type { GraphLine, GraphNode } from './relation-graph.vue'
import { isFromTo, type Person, type Relation } from './useRelations'

export interface GraphLook {
  nodeOf: (person: Person) => GraphNode
  /** `all`: what else is drawn. */
  lineOf: (relation: Relation, all: Relation[]) => GraphLine
}

const face = "-apple-system, 'PingFang SC', 'Noto Sans CJK SC', sans-serif"

const roles = {
  protagonist: { role: '主角', tones: ['#FF6B35', '#FF8C5A', '#FFA070'], shade: '255, 107, 53' },
  supporting: { role: '配角', tones: ['#3B82F6', '#60A5FA', '#93C5FD'], shade: '59, 130, 246' },
}

/** A circle with the name in it. Its size tells who matters, not who has a long name. */
export const circleOf = (name: string, isMain: boolean): Partial<GraphNode> => ({
  label: labelOf(name),
  shape: 'circle',
  margin: { top: 4, right: 4, bottom: 4, left: 4 },
  widthConstraint: { minimum: isMain ? 68 : 54 },
  font: { size: 17, color: '#FFFFFF', face },
})

function nodeOf({ id, name, type, identity = '' }: Person): GraphNode {
  const isMain = type === 'protagonist'
  const { role, tones, shade } = roles[isMain ? 'protagonist' : 'supporting']
  const [background, border, outline] = tones
  const touched = { background: border, border: outline }
  return {
    ...circleOf(name, isMain),
    id,
    title: `${name}\n${role}\n${identity}`,
    color: { background, border, highlight: touched, hover: touched },
    borderWidth: 0,
    shadow: { enabled: true, color: `rgba(${shade}, 0.3)`, size: 8, x: 0, y: 0 },
  }
}

/** How far the lines between the same two bend apart, and how far these two stand from each other. */
const apart = { bend: 0.35, length: 160 }

/** A line that is not the only one between its two ends runs beside the others. Forces place the rest. */
export function placeBeside(relation: Relation, all: Relation[]): Pick<GraphLine, 'smooth' | 'length'> {
  const { source, target } = relation
  const beside = all.filter((other) => isFromTo(other, source, target) || isFromTo(other, target, source))
  if (beside.length < 2) return {}
  const place = beside.indexOf(relation) - (beside.length - 1) / 2
  // Seen from its other end a line bends to the other side.
  const bend = place * apart.bend * (isFromTo(beside[0]!, source, target) ? 1 : -1)
  const type = bend < 0 ? 'curvedCCW' : 'curvedCW'
  return { smooth: { enabled: true, type, roundness: Math.abs(bend) }, length: apart.length }
}

const lineOf = (relation: Relation, all: Relation[]): GraphLine => ({
  ...placeBeside(relation, all),
  from: relation.source,
  to: relation.target,
  label: relation.relationship,
  title: `${relation.relationship}\n${relation.description}`,
  arrows: relation.directional ? { to: { enabled: true, scaleFactor: 1 } } : {},
  color: { color: '#999999', highlight: '#667eea', hover: '#764ba2' },
  font: {
    size: 15,
    align: 'middle',
    color: '#333333',
    strokeWidth: 3,
    strokeColor: '#ffffff',
    background: 'rgba(255,255,255,0.8)',
    face,
  },
  width: 2,
  hoverWidth: 3,
})

/** Of novels and short stories. */
export const workLook: GraphLook = { nodeOf, lineOf }

/** Letters that would be smaller on the screen are left out. */
const readable = { label: { enabled: false, drawThreshold: 10 } }

export const graphOptions: Options = {
  physics: {
    enabled: true,
    solver: 'forceAtlas2Based',
    forceAtlas2Based: {
      gravitationalConstant: -40,
      centralGravity: 0.02,
      springLength: 40,
      springConstant: 0.08,
      avoidOverlap: 0.5,
    },
    maxVelocity: 50,
    timestep: 0.35,
  },
  nodes: { scaling: readable },
  edges: { scaling: readable, smooth: false },
  interaction: { hover: true, tooltipDelay: 200 },
  layout: { improvedLayout: true, randomSeed: 1 },
}

/** For a small picture within a page: the finger that lies on it moves the page. */
export const stillOptions: Options = {
  ...graphOptions,
  interaction: { ...graphOptions.interaction, dragNodes: false, dragView: false, zoomView: false },
}

const few = 8
/** Of all together: with more people each gets fewer rounds, or a phone would think for a quarter of a minute. */
const mostMoves = 24_000

/** Where few are drawn, the lines between them are long enough for what stands on them and for the names below. */
export function withRoom(options: Options, count: number): Options {
  const { forceAtlas2Based, ...physics } = options.physics
  const stabilization = { enabled: true, iterations: Math.min(500, Math.ceil(mostMoves / count)) }
  const springs = count > few ? {} : { springLength: 130 }
  return {
    ...options,
    physics: { ...physics, stabilization, forceAtlas2Based: { ...forceAtlas2Based, ...springs } },
  }
}
