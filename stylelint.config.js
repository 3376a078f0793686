const physical = 'Use the logical property, because the app also has right-to-left languages.'

export default {
  extends: ['stylelint-config-recommended-vue'],
  rules: {
    'property-disallowed-list': [
      [
        '/^(margin|padding|border)-(left|right)/',
        'left',
        'right',
        'float',
        '/^border-(top|bottom)-(left|right)-radius$/',
      ],
      { message: physical },
    ],
    'declaration-property-value-disallowed-list': [
      { 'text-align': ['left', 'right'], 'font-size': ['/\\dpx/'] },
      {
        message: (name, value) =>
          name === 'text-align' ? physical : `Use a font size of theme.css instead of ${value}.`,
      },
    ],
    'unit-no-unknown': [true, { ignoreUnits: ['rpx'] }],
    'no-descending-specificity': null,
    'property-no-deprecated': null,
    'declaration-property-value-no-unknown': null,
    'selector-pseudo-class-no-unknown': [true, { ignorePseudoClasses: ['deep', 'slotted', 'global'] }],
  },
}
