/*
 * Draws a picture of the asked size inside the page and drops it there as a PNG file, because
 * DataTransfer and File exist in the browser and not in the test process.
 */
import type { Locator } from '@playwright/test'

/** Drops a plain PNG of this size on a crop area. */
export const dropPicture = (area: Locator, width: number, height: number) =>
  area.evaluate(
    async (element, size) => {
      const canvas = new OffscreenCanvas(size.width, size.height)
      canvas.getContext('2d')!.fillRect(20, 20, size.width / 2, size.height / 2)
      const dataTransfer = new DataTransfer()
      dataTransfer.items.add(new File([await canvas.convertToBlob()], 'picture.png', { type: 'image/png' }))
      element.dispatchEvent(new DragEvent('drop', { dataTransfer }))
    },
    { width, height },
  )
