import sharp from 'sharp'
import { readDrawing } from './drawings'

/** Creates a short film of a place by panning over its drawing. A WebP picture contains one VP8 video frame, so this only needs `sharp` and a small WebM writer. */
const [WIDTH, HEIGHT] = [405, 720]
const FRAMES = 120
const FRAME_TIME = 50

/** The drawing is rendered at twice the size, so that the movement is smooth. */
async function drawFrames(view: string) {
  const drawing = readDrawing(`views/${view}`)
  if (!drawing) return undefined
  const { data, info } = await sharp(Buffer.from(drawing), { density: 150 })
    .resize({ height: HEIGHT * 2 })
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true })
  const way = info.width - WIDTH * 2
  return Promise.all(
    Array.from({ length: FRAMES }, async (_, frame) => {
      const left = Math.round((way * (1 - Math.cos((Math.PI * frame) / (FRAMES - 1)))) / 2)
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
function part(id: number, ...content: (Buffer | string | number)[]) {
  const body = Buffer.concat(content.map(value => (typeof value === 'number' ? wholeNumber(value) : typeof value === 'string' ? Buffer.from(value) : value)))
  const name = Buffer.from(id.toString(16), 'hex')
  const length = wholeNumber(body.length)
  length[0] = 1
  return Buffer.concat([name, length, body])
}

function wholeNumber(value: number) {
  const bytes = Buffer.alloc(8)
  bytes.writeBigUInt64BE(BigInt(value))
  return bytes
}

function decimal(value: number) {
  const bytes = Buffer.alloc(8)
  bytes.writeDoubleBE(value)
  return bytes
}

function block(frame: Buffer, time: number) {
  const head = Buffer.from([0x81, 0, 0, 0x80])
  head.writeInt16BE(time, 1)
  return part(0xa3, Buffer.concat([head, frame]))
}

function webm(frames: Buffer[]) {
  const info = part(0x1549a966, part(0x2ad7b1, 1_000_000), part(0x4489, decimal(frames.length * FRAME_TIME)), part(0x4d80, 'sandbox'), part(0x5741, 'sandbox'))
  const picture = part(0xe0, part(0xb0, WIDTH), part(0xba, HEIGHT))
  const tracks = part(0x1654ae6b, part(0xae, part(0xd7, 1), part(0x73c5, 1), part(0x83, 1), part(0x86, 'V_VP8'), picture))
  const cluster = part(0x1f43b675, part(0xe7, 0), ...frames.map((frame, index) => block(frame, index * FRAME_TIME)))
  const cues = (position: number) => part(0x1c53bb6b, part(0xbb, part(0xb3, 0), part(0xb7, part(0xf7, 1), part(0xf1, position))))
  const before = info.length + tracks.length + cues(0).length
  return Buffer.concat([part(0x1a45dfa3, part(0x4282, 'webm'), part(0x4287, 2), part(0x4285, 2)), part(0x18538067, info, tracks, cues(before), cluster)])
}

const films = new Map<string, Promise<Buffer | undefined>>()

export function film(view: string) {
  let made = films.get(view)
  if (!made) films.set(view, (made = drawFrames(view).then(frames => frames && webm(frames))))
  return made
}
