import { FieldErrors, UpdateError, UpdateErrors } from '#api/messages/data-access';

const maxLengths = { name: 100, quickdial: 50 };

/** What the server would refuse, in the form of its own answer. */
export function profileErrors(name = '', quickDial = ''): FieldErrors | undefined {
  const errors = new Map<string, UpdateErrors>();
  const add = (field: string, message: string, errorArgs?: number[]) =>
    errors.set(field, UpdateErrors.of({ errors: [UpdateError.of({ message, errorArgs })] }));
  if (!name.trim()) add('name', 'mustNotBeNull');
  for (const [field, text] of Object.entries({ name, quickdial: quickDial })) {
    const max = maxLengths[field as keyof typeof maxLengths];
    if (text.length > max) add(field, 'maxLength', [text.length, max]);
  }
  return errors.size ? FieldErrors.of({ fieldErrors: errors }) : undefined;
}
