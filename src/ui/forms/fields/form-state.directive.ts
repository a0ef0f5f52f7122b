import { Directive, input } from '@angular/core';
import type { FormState } from '../contract/form-state';

/** Gives the fields inside their form; components of a screen inject it to see and change what the form holds. */
@Directive({ selector: '[cform]' })
export class FormStateDirective {
  // biome-ignore lint/suspicious/noExplicitAny: the fields inside ask for values of all kinds by their names
  readonly state = input.required<FormState<any>>({ alias: 'cform' });
}

/** Tells the fields inside on which tab of the form people find them. */
@Directive({ selector: '[form-tab]' })
export class FormTabDirective {
  readonly name = input.required<string>({ alias: 'form-tab' });
}
