import { globalData } from '@/store/globalData'

interface Poster {
  /** URLs of background, product picture and QR code, in this order. */
  images: readonly string[]
  title: string
  price: string
  /** The price before the reduction. */
  struck?: string
  label?: string
  note?: string
}

export const POSTER_WIDTH = 750
const POSTER_HEIGHT = 1190
export const POSTER_MARGIN = 40
export const POSTER_CONTENT_WIDTH = POSTER_WIDTH - 2 * POSTER_MARGIN

export async function loadImage(address: string) {
  const image = new Image()
  // without CORS, a picture from another server would taint the canvas
  image.crossOrigin = 'anonymous'
  image.src = address
  await image.decode()
  return image
}

/** Draws a picture like `object-fit: cover`. */
function cover(context: CanvasRenderingContext2D, image: HTMLImageElement, x: number, y: number, width: number, height: number) {
  const scale = Math.max(width / image.naturalWidth, height / image.naturalHeight)
  const [cutWidth, cutHeight] = [width / scale, height / scale]
  context.drawImage(image, (image.naturalWidth - cutWidth) / 2, (image.naturalHeight - cutHeight) / 2, cutWidth, cutHeight, x, y, width, height)
}

/** Draws the background and the white panel. The panel's outline remains the current path, for clipping. */
export function drawPosterBackground(background: HTMLImageElement) {
  const context = Object.assign(document.createElement('canvas'), { width: POSTER_WIDTH, height: POSTER_HEIGHT }).getContext('2d')!
  cover(context, background, 0, 0, POSTER_WIDTH, POSTER_HEIGHT)
  context.fillStyle = '#fff'
  context.beginPath()
  context.roundRect(POSTER_MARGIN, POSTER_MARGIN, POSTER_CONTENT_WIDTH, POSTER_HEIGHT - 2 * POSTER_MARGIN, 32)
  context.fill()
  return context
}

/** Returns an object URL of the drawn poster. */
export const exportPoster = ({ canvas }: CanvasRenderingContext2D) =>
  new Promise<string>((resolve, reject) => {
    canvas.toBlob(blob => (blob ? resolve(URL.createObjectURL(blob)) : reject(new Error('The poster could not be drawn'))), 'image/jpeg', 0.92)
  })

/** Splits a text into at most two lines, shortened with an ellipsis. */
function wrapInTwoLines(text: string, fits: (line: string) => boolean): string[] {
  const lines = ['']
  for (const word of text.split(/(?<=\s)|(?=[\u3000-\u9fff])/)) {
    if (fits(lines.at(-1)! + word.trimEnd()) || !lines.at(-1)) lines[lines.length - 1] += word
    else if (lines.length < 2) lines.push(word)
    else return [lines[0]!, shorten(`${lines[1]}${word}`, fits)].map(line => line.trim())
  }
  return lines.map(line => (fits(line.trim()) ? line.trim() : shorten(line, fits)))
}

function shorten(line: string, fits: (line: string) => boolean) {
  const letters = [...line.trim()]
  while (letters.length && !fits(`${letters.join('')}…`)) letters.pop()
  return `${letters.join('').trimEnd()}…`
}

/** Draws a poster with the product above its name, price and QR code. Returns an object URL. */
async function drawPoster({ images, title, price, struck, label, note }: Poster) {
  const [background, product, code] = await Promise.all(images.map(address => loadImage(address)))
  if (!background || !product || !code) throw new Error('A poster needs a background, a picture and a code')
  const context = drawPosterBackground(background)
  const isMirrored = globalData.direction === 'rtl'
  context.direction = globalData.direction
  const start = isMirrored ? POSTER_WIDTH - POSTER_MARGIN - 30 : POSTER_MARGIN + 30
  const toEnd = isMirrored ? -1 : 1
  const measureWidth = (text: string, font: string) => {
    context.font = `${font} system-ui, sans-serif`
    return context.measureText(text).width
  }
  const drawText = (text: string, x: number, y: number, font: string, colour: string) => {
    const width = measureWidth(text, font)
    context.fillStyle = colour
    context.fillText(text, x, y)
    return width
  }

  context.save()
  context.clip()
  cover(context, product, POSTER_MARGIN, POSTER_MARGIN, POSTER_CONTENT_WIDTH, POSTER_CONTENT_WIDTH)
  context.restore()

  const top = POSTER_MARGIN + POSTER_CONTENT_WIDTH
  let x = start
  // long prices use a smaller font
  const scale = Math.min(1, (POSTER_CONTENT_WIDTH - 92) / (measureWidth(`${label ?? ''}${struck ?? ''}`, '500 30px') + measureWidth(price, '700 52px')))
  if (label) x += toEnd * (drawText(label, x, top + 80, `500 ${30 * scale}px`, '#616875') + 14)
  x += toEnd * (drawText(price, x, top + 80, `700 ${52 * scale}px`, '#e5484d') + 18)
  if (struck) {
    const width = drawText(struck, x, top + 80, `400 ${30 * scale}px`, '#616875')
    context.fillRect(Math.min(x, x + toEnd * width), top + 69, width, 2)
  }
  const lines = wrapInTwoLines(title, line => measureWidth(line, '500 32px') <= POSTER_CONTENT_WIDTH - 290)
  lines.forEach((line, index) => drawText(line, start, top + 160 + index * 46, '500 32px', '#282828'))
  if (note) drawText(note, start, top + 170 + lines.length * 46, '400 26px', '#616875')
  context.drawImage(code, isMirrored ? POSTER_MARGIN + 30 : POSTER_WIDTH - POSTER_MARGIN - 230, POSTER_HEIGHT - POSTER_MARGIN - 250, 200, 200)

  return exportPoster(context)
}

/** Draws the poster of a product. `images` are background, product picture and QR code. */
export async function PosterCanvas(images: readonly string[], title: string, price: string | number, before: string | number, done?: (path: string) => void) {
  const path = await drawPoster({ images, title, price: String(price), struck: before ? String(before) : '' })
  done?.(path)
  return path
}

/** Draws the poster of a bargain, with a note below the title. */
export async function activityCanvas(images: readonly string[], title: string, price: string | number, label: string, note: string, _unused: 0, done?: (path: string) => void) {
  const path = await drawPoster({ images, title, price: String(price), label, note })
  done?.(path)
  return path
}
