import { computed, reactive, type Ref } from 'vue'
import { onPageHide, onPageShow, usePage, useTimers } from '@/utils/screen/page'

/** The shortest swipe that seeks, as a fraction of the video's width. */
const MIN_SWIPE_FRACTION = 0.05

/** The state of a video element, and its controls. The video plays while the page is visible. */
export function useVideoPlayer(video: Readonly<Ref<HTMLVideoElement | null>>) {
  const { isVisible } = usePage()
  const { after } = useTimers()
  const state = reactive({
    isPlaying: false,
    /** Whether to show the large play button in the middle. */
    showCenterPlay: false,
    currentTime: 0,
    duration: 0,
  })
  /** The played part in percent. */
  const progress = computed(() => (state.duration ? (state.currentTime / state.duration) * 100 : 0))

  const pause = () => video.value?.pause()
  // browsers reject `play` before the first tap on the page: show the play button instead
  const play = () => void video.value?.play().catch(() => (state.showCenterPlay = video.value?.paused ?? false))

  function handleStop() {
    state.isPlaying = false
    state.showCenterPlay = true
  }
  function updateTime() {
    const { currentTime = 0, duration = 0 } = video.value ?? {}
    state.currentTime = currentTime
    state.duration = Number.isFinite(duration) ? duration : 0
  }

  onPageShow(play)
  onPageHide(pause)

  /** Where a swipe began, and the playback time at its start. */
  let swipe: { startX: number; startTime: number } | undefined
  return reactive({
    state,
    progress,
    toggle: () => (state.isPlaying ? pause() : play()),
    /** Listeners for the video element. */
    mediaEvents: {
      play() {
        state.isPlaying = true
        state.showCenterPlay = false
      },
      pause: handleStop,
      // only emitted if the browser does not support `loop`: restarts the video
      ended() {
        handleStop()
        after(1000, () => isVisible.value && play())
      },
      timeupdate: updateTime,
      durationchange: updateTime,
    },
    /** Listeners that seek when the user swipes across the video. Its full width equals the full duration. */
    touchEvents: {
      touchstart: ({ touches: [touch] }: TouchEvent) =>
        void (swipe = { startX: touch!.clientX, startTime: state.currentTime }),
      touchmove({ touches: [touch], currentTarget }: TouchEvent) {
        const swipedFraction = (touch!.clientX - swipe!.startX) / (currentTarget as HTMLElement).clientWidth
        if (video.value && state.duration && Math.abs(swipedFraction) > MIN_SWIPE_FRACTION)
          video.value.currentTime = Math.min(
            Math.max(0, swipe!.startTime + swipedFraction * state.duration),
            state.duration,
          )
      },
    },
  })
}
