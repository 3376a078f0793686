import type { Component } from 'vue'

// Screens are written in lower case, the pieces beside them begin with a capital.
export const screenFiles = import.meta.glob<Component>(['../pages/**/[a-z]*.vue', '!../pages/index/index.vue'], { import: 'default' })
