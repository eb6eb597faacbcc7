import { ok, withoutLogin, type Endpoint } from '../../core/call.ts'
import { drawPicture } from '../../core/pictures.ts'

/** Returns the average colour of a picture that the service has drawn itself. Uploaded pictures are not analysed. */
function averageColour(address: string) {
  const colours = (drawPicture(address) ?? '').match(/#[\da-f]{6}\b/g) ?? []
  const mean = (from: number) =>
    Math.round(
      colours.reduce((sum, colour) => sum + parseInt(colour.slice(from, from + 2), 16), 0) / colours.length,
    )
  return colours.length ? { r: mean(1), g: mean(3), b: mean(5) } : {}
}

export const analyzeWallpaper: Endpoint = {
  '': withoutLogin(({ query }) => ok(averageColour(query.image_url ?? ''))),
}
