import { computed, ref, watch } from 'vue'
import { useEvent } from '@/utils/screen/events'
import { toPictureUrl } from '@/utils/text/pictureUrl'

/**
 * Returns the full URL of a picture, for components that show something else if it fails to load. Call `markFailed` on
 * its `error` event: the URL is then empty until the network is back.
 */
export function usePictureRetry(getUrl: () => string | null | undefined) {
  const url = computed(() => toPictureUrl(getUrl()))
  const hasFailed = ref(false)
  const retry = () => (hasFailed.value = false)
  watch(url, retry)
  useEvent('network-ready', retry)
  return {
    pictureUrl: computed(() => (hasFailed.value ? '' : url.value)),
    markFailed: () => void (hasFailed.value = true),
  }
}

/** Loads all pictures and videos again that failed and are still in the document, for example in texts and maps. */
export function reloadFailedMedia() {
  for (const picture of document.querySelectorAll<HTMLImageElement>('img[src]'))
    if (picture.complete && !picture.naturalWidth) picture.setAttribute('src', picture.src)
  for (const video of document.querySelectorAll('video')) {
    // a video whose address is in a `<source>` has no error
    if (!video.error && video.networkState !== HTMLMediaElement.NETWORK_NO_SOURCE) continue
    // it must not begin to play while the user is elsewhere
    if (document.visibilityState === 'hidden' || !video.clientHeight) video.autoplay = false
    const { currentTime } = video
    video.load()
    video.currentTime = currentTime
    video.poster &&= video.poster
  }
}
