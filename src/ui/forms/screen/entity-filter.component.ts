import { Component, effect, inject, untracked } from '@angular/core';
import { type AppComponent, AppRef } from '../../shell/contract/layout';
import type { AnyEntity, FormGroup } from '../contract/entity-screen';
import { plainFields } from '../contract/fields';
import { FormState } from '../contract/form-state';
import { FormStateDirective } from '../fields/form-state.directive';
import { EntityFieldsComponent } from './entity-fields.component';
import type { FilterSettings } from './filter-app';

/** The filter menu of a list: a form whose changes show at once. */
@Component({
  selector: 'generic-filter-popup',
  imports: [EntityFieldsComponent, FormStateDirective],
  template: '<entity-fields [cform]="form" [groups]="groups" />',
  styles: ':host { display: block; padding: var(--space-4); }',
})
export class EntityFilterComponent implements AppComponent {
  private readonly app: AppRef<FilterSettings> = inject(AppRef);
  protected readonly form: FormState;
  protected readonly groups: readonly FormGroup<AnyEntity>[];

  constructor() {
    const { fields, filter } = this.app.appSettings();
    this.app.setTitle('generic.filters', undefined, 'icon-filter');
    this.app.setLayoutingPreferences({ sizes: [{ width: 390 }] });
    this.groups = [
      {
        fields: fields.map(({ name, lookupFilter, options, visible }) => ({
          field: name,
          options: options && (() => options),
          visible: visible && (() => visible(this.form.current())),
          lookupFilter: lookupFilter && (() => lookupFilter(this.form.current())),
        })),
      },
    ];
    this.form = new FormState<object>({ fields: plainFields(fields), objects: [filter], editAllowed: true });
    this.form.setMode('Modify');
    effect(() => {
      const filter = { ...this.form.current() } as FilterSettings['filter'];
      untracked(() => this.app.appSettings.update((settings) => ({ ...settings, filter })));
    });
  }

  /** A menu belongs to a list that is being looked at. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }
}
