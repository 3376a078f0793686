import type { Component } from 'vue'

/**
 * Functions that load the code of each screen, by file. File names of screens begin with a lower-case letter, those of
 * their components with a capital.
 */
export const screenModules = import.meta.glob<Component>(['../pages/**/[a-z]*.vue', '!../pages/index/index.vue'], {
  import: 'default',
})
