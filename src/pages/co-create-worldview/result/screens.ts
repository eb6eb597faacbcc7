import type { Component } from 'vue'
import MapWait from '../map/map-wait.vue'

/** What takes the place of the steps while the service works, and once it has. */
export const resultScreens: Record<string, { title: string; component: Component } | undefined> = {
  map: { title: '绘制地图中...', component: MapWait },
}
