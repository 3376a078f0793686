const noButton: object = { role: undefined, tabindex: undefined }

/** Of every `van-popup`: a tap beside it closes it, but those who hear the screen have a button with a name for that. */
export const popup = { overlayProps: noButton }
