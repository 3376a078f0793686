/*
 * Serves the guide's contents with addresses on the host that the client called; refreshing
 * changes nothing.
 */
import { getGuideContents } from '../guide'
import { allowGuests, type Feature } from '../world'

const content: Feature = () => ({
  'GET content/list': allowGuests(({ language, headers }) =>
    getGuideContents(language, `http://${headers.get('host')}`),
  ),
  'POST content/refresh': () => null,
})

export default content
