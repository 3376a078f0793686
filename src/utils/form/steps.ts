import { nextTick, ref } from 'vue'
import { useValidation, type FormErrors } from './validation'

/** For a form in steps (see `StepPage`): the step on view, and what is wrong in each. `fields` names what can be wrong, step by step. */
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
    /** What must be right before the user goes on. */
    validate: validate,
    /** Before all is sent: leads to the first step that has a fault, and says which. */
    async validateAll() {
      const faults = find()
      const wrong = fields.findIndex(names => names.some(name => faults[name]))
      if (wrong < 0) return true
      enter(wrong)
      // its fields must be there to be marked
      await nextTick()
      return validate(...fields[wrong]!)
    },
  }
}
