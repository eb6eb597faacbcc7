import type { Options } from 'vis-network/esnext'
import type { GraphLine, GraphNode } from './relation-graph.vue'
import type { Person, Relation } from './useRelations'

export interface GraphLook {
  nodeOf: (person: Person) => GraphNode
  /** `all`: what else is drawn. */
  lineOf: (relation: Relation, all: Relation[]) => GraphLine
}

const face = "-apple-system, 'PingFang SC', 'Noto Sans CJK SC', sans-serif"
const longestLabel = 4

const looks = {
  protagonist: { role: '主角', size: 50, tones: ['#FF6B35', '#FF8C5A', '#FFA070'], shade: '255, 107, 53' },
  supporting: { role: '配角', size: 40, tones: ['#3B82F6', '#60A5FA', '#93C5FD'], shade: '59, 130, 246' },
}

/** A long name would blow its circle up: the whole one shows under the finger. */
export const labelOf = (name: string) => {
  const characters = [...name]
  return characters.length > longestLabel ? `${characters.slice(0, longestLabel - 1).join('')}…` : name
}

function nodeOf({ id, name, type, identity = '' }: Person): GraphNode {
  const { role, size, tones, shade } = looks[type === 'protagonist' ? 'protagonist' : 'supporting']
  const [background, border, outline] = tones
  const touched = { background: border, border: outline }
  return {
    id,
    label: labelOf(name),
    title: `${name}\n${role}\n${identity}`,
    shape: 'circle',
    size,
    color: { background, border, highlight: touched, hover: touched },
    font: { size: 19, color: '#FFFFFF', bold: 'true', strokeWidth: 0, vadjust: -2, face },
    borderWidth: 0,
    shadow: { enabled: true, color: `rgba(${shade}, 0.3)`, size: 8, x: 0, y: 0 },
  }
}

const lineOf = ({ source, target, relationship, description, directional }: Relation): GraphLine => ({
  from: source,
  to: target,
  label: relationship,
  title: `${relationship}\n${description}`,
  arrows: directional ? { to: { enabled: true, scaleFactor: 1 } } : {},
  color: { color: '#999999', highlight: '#667eea', hover: '#764ba2' },
  font: {
    size: 12,
    align: 'middle',
    color: '#333333',
    strokeWidth: 3,
    strokeColor: '#ffffff',
    background: 'rgba(255,255,255,0.8)',
    face,
  },
  width: 2,
  hoverWidth: 3,
  smooth: { enabled: true, type: 'curvedCW', roundness: 0.2 },
})

/** Of novels and short stories. */
export const workLook: GraphLook = { nodeOf, lineOf }

export const graphOptions: Options = {
  physics: {
    enabled: true,
    solver: 'forceAtlas2Based',
    forceAtlas2Based: {
      gravitationalConstant: -50,
      centralGravity: 0.01,
      springLength: 150,
      springConstant: 0.08,
    },
    maxVelocity: 50,
    timestep: 0.35,
    stabilization: { enabled: true, iterations: 50 },
  },
  interaction: { hover: true, tooltipDelay: 200 },
  layout: { improvedLayout: true },
}

/** For a small picture within a page: the finger that lies on it moves the page. */
export const stillOptions: Options = {
  ...graphOptions,
  interaction: { ...graphOptions.interaction, dragNodes: false, dragView: false, zoomView: false },
}
