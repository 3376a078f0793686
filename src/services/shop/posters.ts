import { globalData } from '@/store/globalData'

interface Poster {
  /** URLs of background, product picture and QR code, in this order. */
  images: readonly string[]
  title: string
  price: string
  /** The price before the reduction, drawn with a line through it. */
  originalPrice?: string
  label?: string
  note?: string
}

export const POSTER_WIDTH = 750
const POSTER_HEIGHT = 1190
export const POSTER_MARGIN = 40
export const POSTER_CONTENT_WIDTH = POSTER_WIDTH - 2 * POSTER_MARGIN

/** Loads a picture so that it can be drawn on a canvas. */
export async function loadImage(address: string) {
  const image = new Image()
  // without this, a canvas with a picture from another website cannot be exported
  image.crossOrigin = 'anonymous'
  image.src = address
  await image.decode()
  return image
}

/** Draws a picture like `object-fit: cover`. */
function drawCover(
  context: CanvasRenderingContext2D,
  image: HTMLImageElement,
  x: number,
  y: number,
  width: number,
  height: number,
) {
  const scale = Math.max(width / image.naturalWidth, height / image.naturalHeight)
  const [cutWidth, cutHeight] = [width / scale, height / scale]
  context.drawImage(
    image,
    (image.naturalWidth - cutWidth) / 2,
    (image.naturalHeight - cutHeight) / 2,
    cutWidth,
    cutHeight,
    x,
    y,
    width,
    height,
  )
}

/**
 * Creates a canvas with the background and a white panel. The panel's outline stays the current path, so that `clip()`
 * keeps pictures inside it.
 */
export function drawPosterBackground(background: HTMLImageElement) {
  const context = Object.assign(document.createElement('canvas'), {
    width: POSTER_WIDTH,
    height: POSTER_HEIGHT,
  }).getContext('2d')!
  drawCover(context, background, 0, 0, POSTER_WIDTH, POSTER_HEIGHT)
  context.fillStyle = '#fff'
  context.beginPath()
  context.roundRect(POSTER_MARGIN, POSTER_MARGIN, POSTER_CONTENT_WIDTH, POSTER_HEIGHT - 2 * POSTER_MARGIN, 32)
  context.fill()
  return context
}

/** Converts the canvas to a picture and returns its object URL. */
export const exportPoster = ({ canvas }: CanvasRenderingContext2D) =>
  new Promise<string>((resolve, reject) => {
    canvas.toBlob(
      blob => (blob ? resolve(URL.createObjectURL(blob)) : reject(new Error('The poster could not be drawn'))),
      'image/jpeg',
      0.92,
    )
  })

/** Splits a text into at most two lines. If it is longer, the second line ends in "…". */
function wrapInTwoLines(text: string, fits: (line: string) => boolean): string[] {
  const lines = ['']
  for (const word of text.split(/(?<=\s)|(?=[\u3000-\u9fff])/)) {
    if (fits(lines.at(-1)! + word.trimEnd()) || !lines.at(-1)) lines[lines.length - 1] += word
    else if (lines.length < 2) lines.push(word)
    else return [lines[0]!, truncateToFit(`${lines[1]}${word}`, fits)].map(line => line.trim())
  }
  return lines.map(line => (fits(line.trim()) ? line.trim() : truncateToFit(line, fits)))
}

function truncateToFit(line: string, fits: (line: string) => boolean) {
  const letters = [...line.trim()]
  while (letters.length && !fits(`${letters.join('')}…`)) letters.pop()
  return `${letters.join('').trimEnd()}…`
}

/** Draws a poster: the product's picture, below it price, name and QR code. Returns its object URL. */
async function drawPoster({ images, title, price, originalPrice, label, note }: Poster) {
  const [background, product, qrCode] = await Promise.all(images.map(address => loadImage(address)))
  if (!background || !product || !qrCode) throw new Error('A poster needs a background, a picture and a code')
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
  drawCover(context, product, POSTER_MARGIN, POSTER_MARGIN, POSTER_CONTENT_WIDTH, POSTER_CONTENT_WIDTH)
  context.restore()

  const top = POSTER_MARGIN + POSTER_CONTENT_WIDTH
  let x = start
  // shrink prices that are too wide
  const scale = Math.min(
    1,
    (POSTER_CONTENT_WIDTH - 92) /
      (measureWidth(`${label ?? ''}${originalPrice ?? ''}`, '500 30px') + measureWidth(price, '700 52px')),
  )
  if (label) x += toEnd * (drawText(label, x, top + 80, `500 ${30 * scale}px`, '#616875') + 14)
  x += toEnd * (drawText(price, x, top + 80, `700 ${52 * scale}px`, '#e5484d') + 18)
  if (originalPrice) {
    const width = drawText(originalPrice, x, top + 80, `400 ${30 * scale}px`, '#616875')
    context.fillRect(Math.min(x, x + toEnd * width), top + 69, width, 2)
  }
  const lines = wrapInTwoLines(title, line => measureWidth(line, '500 32px') <= POSTER_CONTENT_WIDTH - 290)
  lines.forEach((line, index) => drawText(line, start, top + 160 + index * 46, '500 32px', '#282828'))
  if (note) drawText(note, start, top + 170 + lines.length * 46, '400 26px', '#616875')
  context.drawImage(
    qrCode,
    isMirrored ? POSTER_MARGIN + 30 : POSTER_WIDTH - POSTER_MARGIN - 230,
    POSTER_HEIGHT - POSTER_MARGIN - 250,
    200,
    200,
  )

  return exportPoster(context)
}

/**
 * Draws a picture with which users share a product. `images` are the URLs of background, product picture and QR code.
 * Returns its object URL.
 */
export async function PosterCanvas(
  images: readonly string[],
  title: string,
  price: string | number,
  originalPrice: string | number,
  done?: (path: string) => void,
) {
  const path = await drawPoster({
    images,
    title,
    price: String(price),
    originalPrice: originalPrice ? String(originalPrice) : '',
  })
  done?.(path)
  return path
}

/** Like `PosterCanvas`, with a label before the price and a note below the product's name. Not used by the app. */
export async function activityCanvas(
  images: readonly string[],
  title: string,
  price: string | number,
  label: string,
  note: string,
  _unused: 0,
  done?: (path: string) => void,
) {
  const path = await drawPoster({ images, title, price: String(price), label, note })
  done?.(path)
  return path
}
