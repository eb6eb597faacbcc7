import type { Box, Size } from './crop-box'

const quality = 0.9

/**
 * Draws a part of a picture, given in its pixels as it is seen, into a JPEG of the given size. Decoding and scaling
 * happen beside the page, which a picture of a modern camera would hold up for seconds.
 */
export async function cropToJpeg(picture: Blob, { x, y, width, height }: Box, size: Size): Promise<Blob> {
  // Cutting while decoding would go by the pixels as they are stored, which a camera may have turned.
  const whole = await createImageBitmap(picture)
  const part = await createImageBitmap(whole, x, y, width, height, {
    resizeWidth: size.width,
    resizeHeight: size.height,
    resizeQuality: 'high',
  }).finally(() => whole.close())
  const canvas = Object.assign(document.createElement('canvas'), size)
  const context = canvas.getContext('2d')!
  // What is transparent would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, size.width, size.height)
  context.drawImage(part, 0, 0)
  part.close()
  // `toBlob` waits for a quiet moment, which right behind a tap is a second away.
  return (await fetch(canvas.toDataURL('image/jpeg', quality))).blob()
}
