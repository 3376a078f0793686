/*
 * Passes the host that the request was sent to on to guide; refreshing does nothing.
 */
import { guide } from '../guide'
import { open, type Feature } from '../world'

const content: Feature = () => ({
  'GET content/list': open(({ language, headers }) => guide(language, `http://${headers.get('host')}`)),
  'POST content/refresh': () => null,
})

export default content
