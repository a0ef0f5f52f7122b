export { FieldState, type MultiselectAction } from '../state/field-state';
export {
  type FieldPlace,
  type FormChanges,
  type FormContent,
  type FormErrors,
  type FormNews,
  FormState,
  type FormStateMode,
  type ServerError,
} from '../state/form-state';
export type { Validator } from '../state/validate';
