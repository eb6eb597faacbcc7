import type { Options } from 'vis-network/esnext'
import { labelOf } from './name-label'
import type { GraphLine, GraphNode } from './relation-graph.vue'
import { isFromTo, type Person, type Relation } from './useRelations'

/**
 * How people and relations are drawn in a graph. Novels and short stories use `novelGraphLook`. Worlds use
 * `worldLook`, which shows portraits.
 */
export interface GraphLook {
  nodeOf: (person: Person) => GraphNode
  /**
   * Returns the line of a relation. `all` contains all relations of the graph, so that lines between the same two
   * people can be drawn apart.
   */
  lineOf: (relation: Relation, all: Relation[]) => GraphLine
}

const fontFamily = "-apple-system, 'PingFang SC', 'Noto Sans CJK SC', sans-serif"

const roles = {
  protagonist: { role: '主角', tones: ['#FF6B35', '#FF8C5A', '#FFA070'], shadowRgb: '255, 107, 53' },
  supporting: { role: '配角', tones: ['#3B82F6', '#60A5FA', '#93C5FD'], shadowRgb: '59, 130, 246' },
}

/**
 * A circle with the name inside. Without a minimum width, the graph library would draw a smaller circle for a shorter
 * name.
 */
export const circleNodeOptions = (name: string, isMain: boolean): Partial<GraphNode> => ({
  label: labelOf(name),
  shape: 'circle',
  margin: { top: 4, right: 4, bottom: 4, left: 4 },
  widthConstraint: { minimum: isMain ? 68 : 54 },
  font: { size: 17, color: '#FFFFFF', face: fontFamily },
})

function nodeOf({ id, name, type, identity = '' }: Person): GraphNode {
  const isMain = type === 'protagonist'
  const { role, tones, shadowRgb } = roles[isMain ? 'protagonist' : 'supporting']
  const [background, border, outline] = tones
  const activeColors = { background: border, border: outline }
  return {
    ...circleNodeOptions(name, isMain),
    id,
    title: `${name}\n${role}\n${identity}`,
    color: { background, border, highlight: activeColors, hover: activeColors },
    borderWidth: 0,
    shadow: { enabled: true, color: `rgba(${shadowRgb}, 0.3)`, size: 8, x: 0, y: 0 },
  }
}

/** How strongly lines between the same two people are bent, and the distance between these people. */
const parallelLines = { bend: 0.35, length: 160 }

/**
 * Bends the lines between the same two people, so that they do not cover each other. A single line stays as it is.
 */
export function separateParallelLines(
  relation: Relation,
  all: Relation[],
): Pick<GraphLine, 'smooth' | 'length'> {
  const { source, target } = relation
  const parallelRelations = all.filter(
    (other) => isFromTo(other, source, target) || isFromTo(other, target, source),
  )
  if (parallelRelations.length < 2) return {}
  const offset = parallelRelations.indexOf(relation) - (parallelRelations.length - 1) / 2
  // The graph library bends a line to the left or right as seen from its start. The left of a line from A to B is the
  // right of a line from B to A, so one of them gets the opposite sign. Otherwise the lines could cover each other.
  const bend = offset * parallelLines.bend * (isFromTo(parallelRelations[0]!, source, target) ? 1 : -1)
  const type = bend < 0 ? 'curvedCCW' : 'curvedCW'
  return { smooth: { enabled: true, type, roundness: Math.abs(bend) }, length: parallelLines.length }
}

const lineOf = (relation: Relation, all: Relation[]): GraphLine => ({
  ...separateParallelLines(relation, all),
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
    face: fontFamily,
  },
  width: 2,
  hoverWidth: 3,
})

export const novelGraphLook: GraphLook = { nodeOf, lineOf }

const hideSmallLabels = { label: { enabled: false, drawThreshold: 10 } }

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
  nodes: { scaling: hideSmallLabels },
  edges: { scaling: hideSmallLabels, smooth: false },
  interaction: { hover: true, tooltipDelay: 200 },
  layout: { improvedLayout: true, randomSeed: 1 },
}

/** For the small preview inside a page: swiping over it scrolls the page instead of moving the graph. */
export const previewOptions: Options = {
  ...graphOptions,
  interaction: { ...graphOptions.interaction, dragNodes: false, dragView: false, zoomView: false },
}

const maxSmallGraphPeople = 8
/**
 * The layout is calculated in rounds, and each round moves every node once. This limit allows 240 rounds for 100
 * nodes. Without it, a phone would need about 15 seconds for a large graph.
 */
const maxNodeMoves = 24_000

/**
 * Adapts the layout to the number of people. In small graphs the lines are longer, which leaves room for their labels
 * and for the names below the portraits.
 */
export function adaptToCount(options: Options, personCount: number): Options {
  const { forceAtlas2Based, ...physics } = options.physics
  const stabilization = { enabled: true, iterations: Math.min(500, Math.ceil(maxNodeMoves / personCount)) }
  const springOptions = personCount > maxSmallGraphPeople ? {} : { springLength: 130 }
  return {
    ...options,
    physics: { ...physics, stabilization, forceAtlas2Based: { ...forceAtlas2Based, ...springOptions } },
  }
}
