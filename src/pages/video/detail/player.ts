import { computed, reactive, type Ref } from 'vue'
import { onPageHide, onPageShow, usePage, useTimers } from '@/utils/screen/page'

/** The screen's own controls over a player: what they show, and what they do. It plays for as long as the screen is on view. */
export function usePlayer(video: Readonly<Ref<HTMLVideoElement | null>>) {
  const { isVisible } = usePage()
  const { after } = useTimers()
  const state = reactive({ isPlaying: false, /** The large button in the middle. */ showCenterPlay: false, currentTime: 0, duration: 0 })
  const progress = computed(() => (state.duration ? (state.currentTime / state.duration) * 100 : 0))

  const pause = () => video.value?.pause()
  // a browser plays nothing by itself before the first touch
  const play = () => void video.value?.play().catch(() => (state.showCenterPlay = video.value?.paused ?? false))

  function stopped() {
    state.isPlaying = false
    state.showCenterPlay = true
  }
  function timeTold() {
    const { currentTime = 0, duration = 0 } = video.value ?? {}
    state.currentTime = currentTime
    state.duration = Number.isFinite(duration) ? duration : 0
  }

  onPageShow(play)
  onPageHide(pause)

  let slide: { x: number; from: number } | undefined
  return reactive({
    state,
    /** Percent. */
    progress,
    toggle: () => (state.isPlaying ? pause() : play()),
    /** For the player's `v-on`. */
    events: {
      play() {
        state.isPlaying = true
        state.showCenterPlay = false
      },
      pause: stopped,
      // a player that cannot begin anew by itself
      ended() {
        stopped()
        after(1000, () => isVisible.value && play())
      },
      timeupdate: timeTold,
      durationchange: timeTold,
    },
    /** A finger that slides along the picture winds it. */
    touches: {
      touchstart: ({ touches: [touch] }: TouchEvent) => void (slide = { x: touch!.clientX, from: state.currentTime }),
      touchmove({ touches: [touch], currentTarget }: TouchEvent) {
        const part = (touch!.clientX - slide!.x) / (currentTarget as HTMLElement).clientWidth
        if (video.value && state.duration && Math.abs(part) > 0.05) video.value.currentTime = Math.min(Math.max(0, slide!.from + part * state.duration), state.duration)
      },
    },
  })
}
