import type { FormState } from '#ui/forms/contract/form-state';

/** Whether everything that a form shows is of one of these classes. */
export const isEachOf =
  <Details extends object>(read: (details: Details) => unknown) =>
  (...classes: readonly (abstract new () => object)[]) =>
  (form: FormState<Details>): boolean =>
    form.objects().every((details) => classes.some((type) => read(details) instanceof type));
