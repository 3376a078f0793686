import 'fake-indexeddb/auto'

// Browser globals that modules read while loading. Tests that need more of a browser belong in the journeys. Node 20
// has no navigator.
globalThis.navigator ??= { language: 'en-US' } as Navigator
globalThis.document ??= {
  visibilityState: 'visible',
  addEventListener() {},
  createElement: () => ({}),
} as unknown as Document
