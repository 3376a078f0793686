import { nextTick, ref } from 'vue'
import { useValidation, type FormErrors } from './validation'

/**
 * The current step and the validation of a form with several steps (see `StepPage`). `fields` lists the validated
 * fields of each step.
 */
export function useSteps<K extends string>(fields: readonly (readonly K[])[], findErrors: () => FormErrors<K>) {
  const step = ref(0)
  const { validate, clearErrors } = useValidation(findErrors)

  function goToStep(next: number) {
    step.value = next
    clearErrors()
  }
  return {
    step,
    goToStep,
    /** Validates the given fields before the next step. */
    validate,
    clearErrors,
    /** Validates all steps before the form is sent, and opens the first one with an error. */
    async validateAll() {
      const errors = findErrors()
      const invalidStep = fields.findIndex(names => names.some(name => errors[name]))
      if (invalidStep < 0) return true
      goToStep(invalidStep)
      // the fields must be rendered before their errors can be shown
      await nextTick()
      return validate(...fields[invalidStep]!)
    },
  }
}
