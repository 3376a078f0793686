import 'fake-indexeddb/auto'

// What modules read of the browser as they load; whatever does more with it belongs in a journey.
// Node 20 has no navigator.
globalThis.navigator ??= { language: 'en-US' } as Navigator
globalThis.document ??= { visibilityState: 'visible', addEventListener() {}, createElement: () => ({}) } as unknown as Document
