import { ok, Refusal, type Call, type Endpoint } from './call.ts'
import { picture } from './pictures.ts'
import { markersOf } from './world-maps.ts'

function worldOf({ store, user }: Call, id: unknown) {
  const world = store.worlds[String(id)]
  if (!world || (world.visibility === 'private' && world.user_id !== user.id))
    throw new Refusal('世界不存在或已被删除', 404)
  return world
}

/** What readers see of a world. */
export const worldPage: Endpoint = {
  detail: (call) => {
    const world = worldOf(call, call.query.id)
    return ok({ ...world, map_image_cover: picture(1365, 1024, String(world.id), 'map') })
  },

  get_map_markers: ({ query }) => ok({ markers: markersOf(query.worldview_id) }),
}
