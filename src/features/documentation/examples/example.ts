import { Directive, input, type Type } from '@angular/core';

export type ExampleParameters = Readonly<Record<string, string>>;

/** What an example in the handbook is given by the page that shows it. */
@Directive()
export abstract class ExampleComponent {
  /** As written in the text, so that one component can draw several. */
  readonly name = input('');
  readonly parameters = input<ExampleParameters>({});

  protected isOn(parameter: string): boolean {
    return this.parameters()[parameter] === 'true';
  }
}

export interface Example {
  readonly load: () => Promise<Type<ExampleComponent>>;
  /** It works, also on the reader's own settings; all others are only looked at. */
  readonly live?: boolean;
  /** It stands within a line of text. */
  readonly inline?: boolean;
}
