import { refuse, type Call } from '../protocol'
import type { Feature } from '../world'

/** Uploads of single files. */
const files: Feature = world => {
  /** Number of photos that are accepted before one is rejected. */
  let untilRefused = Infinity
  world.onWord('smudge', 'refuses the second photo from now on', () => {
    untilRefused = 1
    return 'The next photo is taken, the one after it refused'
  })
  /** Stores the file if the request has exactly one file and all of these fields. */
  const keep =
    (part: string, ...fields: string[]) =>
    ({ files, body }: Call) => {
      const missing = [...(files[part] ? [] : [part]), ...fields.filter(field => !body[field])]
      if (missing.length) refuse(`Missing in the form: ${missing.join(', ')}`)
      if (!untilRefused--) {
        untilRefused = Infinity
        refuse('The photo is damaged, please send it again')
      }
      return { url: world.keep(files[part]) }
    }
  return {
    'POST user/upload/image': keep('multipart', 'model', 'pid'),
    'POST upload/image': keep('multipart', 'model', 'pid'),
    'POST file/upload/image': keep('file', 'module'),
    'POST file/upload/video': keep('file', 'module'),
  }
}

export default files
