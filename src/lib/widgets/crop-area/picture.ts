export interface Size {
  width: number
  height: number
}

export interface Rectangle extends Size {
  x: number
  y: number
}

export interface CropRules {
  /** The smallest picture that is accepted, in pixels. */
  smallest: Size
  /** Width divided by height; free without one. */
  ratio?: number
  /** The size that the result is scaled to. */
  output?: Size
  /** A PNG stays a PNG and keeps its transparency. Everything else becomes a JPEG. */
  keepsPng?: boolean
  /** Adds the original picture and the position of the frame to the result. */
  withOriginal?: boolean
}

export interface Picture {
  name: string
  type: string
  image: HTMLImageElement
}

/** The reason why a picture can't be used. */
export class PictureProblem extends Error {}

export const acceptedTypes = ['image/jpeg', 'image/png', 'image/gif', 'image/bmp', 'image/webp']
const megabytes = 15
const jpegQuality = 0.9

const withValue = (text: string, value: string | number) => text.replace('$0', String(value))

const wrongType = () =>
  new PictureProblem(
    withValue(
      'Неверный тип файла. Поддерживаются: $0.',
      acceptedTypes.map((type) => type.split('/')[1]).join(', '),
    ),
  )

export async function readPicture(file: File, { smallest }: CropRules): Promise<Picture> {
  if (!acceptedTypes.includes(file.type)) throw wrongType()
  if (file.size > megabytes * 2 ** 20)
    throw new PictureProblem(withValue('Файл слишком большой, максимальный размер файла: $0 Мб.', megabytes))
  const image = await loadImage(await dataAddress(file)).catch(() => Promise.reject(wrongType()))
  if (image.naturalWidth < smallest.width || image.naturalHeight < smallest.height) {
    const size = `${smallest.width} × ${smallest.height}`
    throw new PictureProblem(withValue('Изображение слишком маленькое. Минимальный размер: $0 pixels.', size))
  }
  return { name: file.name, type: file.type, image }
}

export async function fetchPicture(address: string): Promise<Picture> {
  const image = await loadImage(address)
  const name = new URL(image.src).pathname.split('/').at(-1) ?? ''
  return { name, type: name.endsWith('.png') ? 'image/png' : 'image/jpeg', image }
}

const dataAddress = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = reject
    reader.readAsDataURL(file)
  })

async function loadImage(address: string): Promise<HTMLImageElement> {
  const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src: address })
  await image.decode()
  return image
}

/** The largest frame of this ratio, in the middle of the picture. */
export function middleOf({ image }: Picture, ratio?: number): Rectangle {
  const { naturalWidth, naturalHeight } = image
  const width = ratio ? Math.min(naturalWidth, Math.round(naturalHeight * ratio)) : naturalWidth
  const height = ratio ? Math.round(width / ratio) : naturalHeight
  return {
    x: Math.floor((naturalWidth - width) / 2),
    y: Math.floor((naturalHeight - height) / 2),
    width,
    height,
  }
}

/** The record for the server, with pictures as data URLs. */
export function cropped({ name, type, image }: Picture, crop: Rectangle, rules: CropRules) {
  const { width, height } = rules.output ?? crop
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) throw new PictureProblem('Ваш браузер не поддерживает обрезку.')
  const isPng = rules.keepsPng && type === 'image/png'
  // A JPEG would turn transparent parts black.
  context.fillStyle = isPng ? 'transparent' : '#fff'
  context.fillRect(0, 0, width, height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(image, crop.x, crop.y, crop.width, crop.height, 0, 0, width, height)

  const outputType = isPng ? type : 'image/jpeg'
  const output = {
    name: name.replace(/(\.\w+)?$/, isPng ? '.png' : '.jpg'),
    type: outputType,
    width,
    height,
    image: canvas.toDataURL(outputType, jpegQuality),
  }
  if (!rules.withOriginal) return { output }
  const input = { name, type, width: image.naturalWidth, height: image.naturalHeight, image: image.src }
  return { input, output, actions: { crop, size: rules.output ?? null } }
}
