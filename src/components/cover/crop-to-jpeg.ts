import type { Box, Size } from './crop-box'

const quality = 0.9

/**
 * Crops a picture and scales it to a JPEG of the given size. The box is in pixels of the upright picture, even if the
 * file contains it rotated, as many photos do.
 *
 * The picture is decoded with `createImageBitmap`, because a large photo would otherwise freeze the page for seconds.
 */
export async function cropToJpeg(picture: Blob, { x, y, width, height }: Box, size: Size): Promise<Blob> {
  // Decode the whole picture, which also turns it upright. `createImageBitmap` can cut out a part as well, but of a photo
  // that is stored rotated it would be the wrong one.
  const whole = await createImageBitmap(picture)
  const canvas = Object.assign(document.createElement('canvas'), size)
  const context = canvas.getContext('2d')!
  // A JPEG has no transparency. Without the white background, transparent areas would become black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, size.width, size.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(whole, x, y, width, height, 0, 0, size.width, size.height)
  whole.close()
  // Do not use `toBlob` here: it waits until the browser is idle, which can take a second right after a tap.
  return (await fetch(canvas.toDataURL('image/jpeg', quality))).blob()
}
