import type { Component } from 'vue'
import WorldTextEditor from '../world-text/world-text-editor.vue'
import CompletedScreen from '../world-text/completed-screen.vue'
import TextWait from '../world-text/text-wait.vue'
import MapWait from '../map/map-wait.vue'
import PublishScreen from '../publish/publish-screen.vue'

/**
 * The screens that the wizard shows instead of its steps (era, rules, geography and so on) while AI is working, and
 * after it has finished.
 */
export const resultScreens: Record<string, { title: string; component: Component } | undefined> = {
  text: { title: '生成中...', component: TextWait },
  text_done: { title: '世界观已生成', component: WorldTextEditor },
  map: { title: '绘制地图中...', component: MapWait },
  complete: { title: '创造完成', component: CompletedScreen },
  finalize: { title: '创造世界', component: PublishScreen },
}
