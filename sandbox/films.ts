import sharp from 'sharp'
import { readDrawing } from './drawings'

/** The size of the films in pixels. */
const [WIDTH, HEIGHT] = [405, 720]
const FRAME_COUNT = 120
const FRAME_DURATION_MS = 50

/** Returns the frames of a pan over a drawing, which is rendered at twice the size so that the movement is smooth. */
async function drawFrames(view: string) {
  const drawing = readDrawing(`views/${view}`)
  if (!drawing) return undefined
  const { data, info } = await sharp(Buffer.from(drawing), { density: 150 })
    .resize({ height: HEIGHT * 2 })
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true })
  const panDistance = info.width - WIDTH * 2
  return Promise.all(
    Array.from({ length: FRAME_COUNT }, async (_, frame) => {
      const left = Math.round((panDistance * (1 - Math.cos((Math.PI * frame) / (FRAME_COUNT - 1)))) / 2)
      const picture = await sharp(data, { raw: { width: info.width, height: info.height, channels: 3 } })
        .extract({ left, top: 0, width: WIDTH * 2, height: HEIGHT * 2 })
        .resize(WIDTH)
        .webp({ quality: 50, effort: 0 })
        .toBuffer()
      // skips the headers "RIFF", "WEBP" and "VP8 " with their sizes
      return picture.subarray(20, 20 + picture.readUInt32LE(16))
    }),
  )
}

/** Returns an element of a WebM file: its id, its length in eight bytes, and its content. */
function createElement(id: number, ...content: (Buffer | string | number)[]) {
  const body = Buffer.concat(
    content.map(value =>
      typeof value === 'number' ? encodeInteger(value) : typeof value === 'string' ? Buffer.from(value) : value,
    ),
  )
  const encodedId = Buffer.from(id.toString(16), 'hex')
  const length = encodeInteger(body.length)
  length[0] = 1
  return Buffer.concat([encodedId, length, body])
}

function encodeInteger(value: number) {
  const bytes = Buffer.alloc(8)
  bytes.writeBigUInt64BE(BigInt(value))
  return bytes
}

function encodeFloat(value: number) {
  const bytes = Buffer.alloc(8)
  bytes.writeDoubleBE(value)
  return bytes
}

function createFrameBlock(frame: Buffer, time: number) {
  const head = Buffer.from([0x81, 0, 0, 0x80])
  head.writeInt16BE(time, 1)
  return createElement(0xa3, Buffer.concat([head, frame]))
}

function createWebm(frames: Buffer[]) {
  const info = createElement(
    0x1549a966,
    createElement(0x2ad7b1, 1_000_000),
    createElement(0x4489, encodeFloat(frames.length * FRAME_DURATION_MS)),
    createElement(0x4d80, 'sandbox'),
    createElement(0x5741, 'sandbox'),
  )
  const picture = createElement(0xe0, createElement(0xb0, WIDTH), createElement(0xba, HEIGHT))
  const tracks = createElement(
    0x1654ae6b,
    createElement(
      0xae,
      createElement(0xd7, 1),
      createElement(0x73c5, 1),
      createElement(0x83, 1),
      createElement(0x86, 'V_VP8'),
      picture,
    ),
  )
  const cluster = createElement(
    0x1f43b675,
    createElement(0xe7, 0),
    ...frames.map((frame, index) => createFrameBlock(frame, index * FRAME_DURATION_MS)),
  )
  const cues = (position: number) =>
    createElement(
      0x1c53bb6b,
      createElement(
        0xbb,
        createElement(0xb3, 0),
        createElement(0xb7, createElement(0xf7, 1), createElement(0xf1, position)),
      ),
    )
  const offset = info.length + tracks.length + cues(0).length
  return Buffer.concat([
    createElement(0x1a45dfa3, createElement(0x4282, 'webm'), createElement(0x4287, 2), createElement(0x4285, 2)),
    createElement(0x18538067, info, tracks, cues(offset), cluster),
  ])
}

const films = new Map<string, Promise<Buffer | undefined>>()

/**
 * Returns a short film of a place, which pans over its drawing. A WebP picture contains one VP8 video frame, so this
 * needs only `sharp` and a small WebM writer.
 */
export function getFilm(view: string) {
  let film = films.get(view)
  if (!film) films.set(view, (film = drawFrames(view).then(frames => frames && createWebm(frames))))
  return film
}
