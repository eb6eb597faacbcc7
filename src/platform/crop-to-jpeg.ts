interface Size {
  width: number
  height: number
}

/**
 * Crops a picture and scales it to a JPEG of the given size. The box is in pixels of the upright picture, even if the
 * file contains it rotated, as many photos do.
 *
 * The picture is decoded with `createImageBitmap`, because a large photo would otherwise freeze the page for seconds.
 */
export async function cropToJpeg(
  picture: { blob: Blob; width: number },
  { x, y, width, height }: Size & { x: number; y: number },
  size: Size,
  quality = 0.9,
): Promise<Blob> {
  // Decode the whole picture, which also turns it upright. If `createImageBitmap` cut the part out itself, it would take
  // the wrong part of a photo that is stored rotated.
  const whole = await createImageBitmap(picture.blob)
  // Phones with little memory decode large photos at a lower resolution.
  const scale = whole.width / picture.width
  const canvas = Object.assign(document.createElement('canvas'), size)
  const context = canvas.getContext('2d')!
  // A JPEG has no transparency. Without the white background, transparent areas would become black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, size.width, size.height)
  context.imageSmoothingQuality = 'high'
  const part = [x, y, width, height].map((length) => length * scale) as [number, number, number, number]
  context.drawImage(whole, ...part, 0, 0, size.width, size.height)
  whole.close()
  // Do not use `toBlob` here: it waits until the browser is idle, which can take a second right after a tap.
  const address = canvas.toDataURL('image/jpeg', quality)
  // A canvas that is too large for the browser stays empty. On iPhones, the limit is 16 megapixels.
  if (address === 'data:,') throw new Error('The picture is too large')
  return (await fetch(address)).blob()
}
