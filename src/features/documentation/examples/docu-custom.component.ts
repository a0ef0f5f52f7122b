import { NgComponentOutlet } from '@angular/common';
import { Component, computed, effect, input, signal, type Type } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { ExampleComponent, ExampleParameters } from './example';
import { examples } from './examples';

const log = getLogger('DocuCustomComponent');

/** A live example in the handbook: real parts of the application with sample people in them. */
@Component({
  selector: 'custom-component',
  imports: [NgComponentOutlet],
  host: { '[class.inline]': 'example()?.inline', '[attr.inert]': `example()?.live ? null : ''` },
  template: `
    @if (component(); as type) {
      <ng-container *ngComponentOutlet="type; inputs: { name: name(), parameters: parameters() }" />
    }
  `,
  styles: `
    :host:not(.inline) {
      display: block;
      width: fit-content;
      max-width: 100%;
      overflow: auto;
      margin-block: var(--space-2) var(--space-4);
      padding: var(--space-4);
      border: 1px solid var(--border);
      border-radius: var(--radius-m);
      background: var(--surface-window);
      line-height: normal;
    }
    :host:empty { display: none; }
  `,
})
export class DocuCustomComponent {
  readonly name = input.required<string>();
  readonly parameters = input<ExampleParameters>({});

  protected readonly example = computed(() => examples[this.name()]);
  protected readonly component = signal<Type<ExampleComponent> | undefined>(undefined);

  constructor() {
    effect(() => {
      const name = this.name();
      examples[name]?.load().then(
        (type) => this.component.set(type),
        (error) => log.reason(`Load the example ${name}`, error, { logErrorAsWarn: true })(),
      );
    });
  }
}
