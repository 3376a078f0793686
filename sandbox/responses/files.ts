import { refuse, type Call } from '../protocol'
import type { Feature } from '../world'

/** Uploads of single files. */
const files: Feature = world => {
  /** Number of photos that are accepted before one is rejected. */
  let photosUntilError = Infinity
  world.addCommand('smudge', 'refuses the second photo from now on', () => {
    photosUntilError = 1
    return 'The next photo is taken, the one after it refused'
  })
  /**
   * Returns a function that stores an uploaded file. It requires the file in the form field `part`, and all of
   * `fields`.
   */
  const createHandler =
    (part: string, ...fields: string[]) =>
    ({ files, body }: Call) => {
      const missing = [...(files[part] ? [] : [part]), ...fields.filter(field => !body[field])]
      if (missing.length) refuse(`Missing in the form: ${missing.join(', ')}`)
      if (!photosUntilError--) {
        photosUntilError = Infinity
        refuse('The photo is damaged, please send it again')
      }
      return { url: world.storeFile(files[part]) }
    }
  return {
    'POST user/upload/image': createHandler('multipart', 'model', 'pid'),
    'POST upload/image': createHandler('multipart', 'model', 'pid'),
    'POST file/upload/image': createHandler('file', 'module'),
    'POST file/upload/video': createHandler('file', 'module'),
  }
}

export default files
