import { Component, input } from '@angular/core';

/** A live example in the handbook, chosen by its name. */
@Component({ selector: 'custom-component', template: '' })
export class DocuCustomComponent {
  readonly name = input.required<string>();
  readonly parameters = input<Readonly<Record<string, string>>>({});
}
