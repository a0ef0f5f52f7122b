import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, input, type Type } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import type { AnyEntity, FormField, FormGroup } from '../contract/entity-screen';
import { FormStateDirective } from '../fields/form-state.directive';
import { EntityFieldComponent } from './entity-field.component';

/** The groups of a form, as a screen describes them. */
@Component({
  selector: 'entity-fields',
  imports: [EntityFieldComponent, NgComponentOutlet, TranslatePipe],
  host: { class: 'stack' },
  template: `
    @for (group of shown(); track $index) {
      <section class="stack">
        @if (group.titleKey; as key) { <h3 class="title">{{ key | translate }}</h3> }
        @for (entry of group.entries; track $index) {
          @if (entry.component; as component) {
            <ng-container *ngComponentOutlet="component" />
          } @else if (entry.spec) {
            <entity-field [spec]="entry.spec" />
          }
        }
      </section>
    }
  `,
  styles: `
    :host { --gap: var(--space-5); }
    section { --gap: 0.875rem; }
    section + section { border-top: 1px solid var(--border); padding-top: var(--space-5); }
  `,
})
export class EntityFieldsComponent {
  readonly groups = input.required<readonly FormGroup<AnyEntity>[]>();
  private readonly form = inject(FormStateDirective).state;

  protected readonly shown = computed(() =>
    this.groups()
      .filter(({ visible }) => visible?.(this.form()) ?? true)
      .map(({ titleKey, fields }) => ({ titleKey, entries: fields.map(entryOf) })),
  );
}

function entryOf(field: string | FormField<AnyEntity> | Type<unknown>): {
  readonly component?: Type<unknown>;
  readonly spec?: FormField<AnyEntity>;
} {
  if (typeof field === 'function') return { component: field };
  return { spec: typeof field === 'string' ? { field } : field };
}
