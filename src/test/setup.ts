import 'fake-indexeddb/auto'

// Node 20 has none
globalThis.navigator ??= { language: 'en-US' } as Navigator
