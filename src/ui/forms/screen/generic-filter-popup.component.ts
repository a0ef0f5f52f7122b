import { Component, DestroyRef, effect, inject, untracked } from '@angular/core';
import { systemClock } from '#foundation/clock';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import type { AnyEntity, FormGroup } from '../contract/entity-screen';
import { BooleanFieldType, EnumFieldType, StringFieldType } from '../contract/field-types';
import { plainFields } from '../contract/fields';
import { FormState } from '../contract/form-state';
import { FormStateDirective } from '../fields/form-state.directive';
import { EntityFieldsComponent } from './entity-fields.component';
import type { FilterSettings } from './filter-app';

const typingMsecs = 500;

/** The filter menu of a list: a form whose changes show at once. */
@Component({
  selector: 'generic-filter-popup',
  imports: [EntityFieldsComponent, FormStateDirective],
  template: '<entity-fields [cform]="form" [groups]="groups" />',
  styles: ':host { display: block; padding: var(--space-4); }',
})
export class GenericFilterPopupComponent implements AppHooks {
  private readonly app: AppRef<FilterSettings> = inject(AppRef);
  protected readonly form: FormState;
  protected readonly groups: readonly FormGroup<AnyEntity>[];

  constructor() {
    const { fields, filter } = this.app.appSettings();
    this.app.setTitle('generic.filters', undefined, 'icon-filter');
    // It opens at its button, and scrolls rather than cover the list that it filters.
    this.app.setLayoutingPreferences({ sizes: [{ width: 390 }, { width: 390, height: 440 }] });
    this.groups = [
      {
        fields: fields.map(({ name, type, lookupFilter, options, visible }) => ({
          field: name,
          ...((options || type instanceof EnumFieldType) && {
            // Some servers have a word of their own for no choice, which is needed where there must be one.
            inputs: {
              line: true,
              emptyLabelKey: 'generic.all',
              hiddenOptions: type.nullAllowed ? ['All'] : [],
            },
            optionType: type instanceof BooleanFieldType ? ('Buttons' as const) : undefined,
          }),
          options: options && (() => options),
          visible: visible && (() => visible(this.form.current())),
          lookupFilter: lookupFilter && (() => lookupFilter(this.form.current())),
        })),
      },
    ];
    this.form = new FormState<object>({ fields: plainFields(fields), objects: [filter], editAllowed: true });
    this.form.setMode('Modify');
    const isTyped = fields
      .filter(({ options, type }) => !options && type instanceof StringFieldType)
      .map(({ name }) => name);
    let stop = () => {};
    /** The list is not asked for the blanks around a text; in the field they stay. */
    const chosen = (): FilterSettings['filter'] =>
      Object.fromEntries(
        Object.entries(this.form.current()).map(([name, value]) => [
          name,
          typeof value === 'string' ? value.trim() : value,
        ]),
      );
    const apply = () => {
      stop();
      const filter = chosen();
      this.app.appSettings.update((settings) => ({ ...settings, filter }));
    };
    effect(() => {
      const next = chosen();
      untracked(() => {
        const present = this.app.appSettings().filter;
        stop();
        // The server is not asked for each letter.
        if (isTyped.some((name) => next[name] !== present[name]))
          stop = systemClock.after(typingMsecs, apply);
        else apply();
      });
    });
    inject(DestroyRef).onDestroy(apply);
  }

  /** A menu belongs to a list that is being looked at. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }
}
