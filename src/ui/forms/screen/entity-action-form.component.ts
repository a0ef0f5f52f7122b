import { Component, computed, inject, input, output, untracked } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import type { EntityAction } from '../contract/entity-screen';
import { plainFields } from '../contract/fields';
import { FormState } from '../contract/form-state';
import { FormStateDirective } from '../fields/form-state.directive';
import { EntityFieldsComponent } from './entity-fields.component';

/** Asks for what an action has to know before it starts. */
@Component({
  selector: 'entity-action-form',
  imports: [EntityFieldsComponent, FormStateDirective, TranslatePipe],
  template: `
    <section class="stack" [attr.aria-label]="action().labelKey | translate">
      <h3 class="title">{{ action().labelKey | translate }}</h3>
      <entity-fields [cform]="form()" [groups]="groups()" />
      <div class="line">
        <span class="grow"></span>
        <button class="btn" type="button" (click)="cancelled.emit()">{{ 'generic.cancel' | translate }}</button>
        <button class="btn btn-solid" type="button" (click)="submit()">{{ action().labelKey | translate }}</button>
      </div>
    </section>
  `,
  styles: `
    section { --gap: var(--space-3); padding: var(--space-4); border-bottom: 1px solid var(--border); }
  `,
})
export class EntityActionFormComponent {
  readonly action = input.required<EntityAction>();
  readonly filled = output<object>();
  readonly cancelled = output();

  private readonly entities = inject(FormStateDirective).state;
  protected readonly form = computed(() => {
    const { fields = [] } = this.action();
    return untracked(() => {
      const start = Object.fromEntries(fields.map(({ name, start }) => [name, start?.(this.entities())]));
      const form = new FormState({ fields: plainFields(fields), objects: [start], editAllowed: true });
      form.setMode('Modify');
      return form;
    });
  });
  protected readonly groups = computed(() => [
    {
      fields: (this.action().fields ?? []).map(({ component, name, options }) => ({
        component,
        field: name,
        options: options && (() => options(this.entities())),
      })),
    },
  ]);

  protected submit(): void {
    if (this.form().check()) this.filled.emit(this.form().current());
  }
}
