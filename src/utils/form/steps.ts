import { nextTick, ref } from 'vue'
import { useValidation, type FormErrors } from './validation'

/**
 * The current step and the validation of a form with several steps (see `StepPage`). `fields` lists the validated
 * fields of each step.
 */
export function useSteps<K extends string>(fields: readonly (readonly K[])[], find: () => FormErrors<K>) {
  const step = ref(0)
  const { validate: validate, clearErrors: clearErrors } = useValidation(find)

  function enter(next: number) {
    step.value = next
    clearErrors()
  }
  return {
    step,
    goToStep: enter,
    /** Validates the given fields before the next step. */
    validate: validate,
    /** Validates all steps before the form is sent, and opens the first one with an error. */
    async validateAll() {
      const faults = find()
      const wrong = fields.findIndex(names => names.some(name => faults[name]))
      if (wrong < 0) return true
      enter(wrong)
      // the fields must be rendered before their errors can be shown
      await nextTick()
      return validate(...fields[wrong]!)
    },
  }
}
