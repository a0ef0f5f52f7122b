import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import { plainFields } from '../contract/fields';
import { FormState } from '../contract/form-state';
import { FormStateDirective } from '../fields/form-state.directive';
import { EntityListDisplayComponent } from '../shared/entity-list-display.component';
import type { AskedAction } from './action-app';
import { EntityFieldsComponent } from './entity-fields.component';

/** Says for whom an action is and what it does, and asks for what it has to know before it starts. */
@Component({
  selector: 'entity-action',
  imports: [EntityFieldsComponent, EntityListDisplayComponent, FormStateDirective, TranslatePipe],
  template: `
    @if (asked(); as asked) {
      <form class="stack" novalidate [cform]="form()" (submit)="submit($event)">
        @if (asked.ids.length > 1) {
          <p>{{ 'form.action.several' | translate: asked.ids.length }}</p>
        }
        <entity-list-display [maxRows]="4" [className]="asked.className" [entityIds]="asked.ids" />
        @if (asked.action.confirmKey; as text) { <p class="muted">{{ text | translate }}</p> }
        @if (asked.action.fields) { <entity-fields [groups]="groups()" /> }
        <div class="line">
          <span class="grow"></span>
          <button class="btn" type="button" (click)="app.close()">{{ 'generic.cancel' | translate }}</button>
          <button class="btn btn-solid" type="submit" [attr.aria-busy]="pending.isAwaited()" [disabled]="!isComplete() && !pending.waits()">{{ asked.action.labelKey | translate }}</button>
        </div>
      </form>
    }
  `,
  styles: 'form { --gap: var(--space-4); padding: var(--space-4); }',
})
export class EntityActionComponent implements AppHooks {
  protected readonly app = inject(AppRef);
  protected readonly pending = inject(PendingInput);
  private readonly keyboard = inject(WindowKeyboard, { optional: true });
  protected readonly asked = signal<AskedAction | undefined>(undefined);
  private readonly fields = viewChild(EntityFieldsComponent);
  protected readonly form = computed(() => {
    const asked = this.asked();
    return untracked(() => {
      const fields = asked?.action.fields ?? [];
      const start = Object.fromEntries(fields.map(({ name, start }) => [name, asked && start?.(asked.form)]));
      const objects = [asked?.tried ?? start];
      const form = new FormState({ fields: plainFields(fields), objects, editAllowed: true });
      form.setMode('Modify');
      return form;
    });
  });
  protected readonly groups = computed(() => {
    const { action, form: entities } = this.asked() ?? {};
    const fields = (action?.fields ?? []).map(({ component, name, options, visible }) => ({
      component,
      field: name,
      options: options && entities && (() => options(entities)),
      visible: visible && entities && (() => visible(entities)),
    }));
    return [{ fields }];
  });
  protected readonly isComplete = computed(
    () => this.asked()?.action.isComplete?.(this.form().current()) ?? true,
  );

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 420 }] });
    // A click beside it is no reason to lose what has been filled in.
    effect(() => this.app.closeProhibited.set(this.form().modified()));
  }

  show(asked: AskedAction): void {
    this.app.setTitle(asked.action.labelKey, undefined, asked.action.iconCssClass);
    this.asked.set(asked);
  }

  /** Whom it was for has not come back with it. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }

  /** Whom it is for stands above what is asked, and is known. */
  focus(): void {
    const { nativeElement } = this.app.elementRef;
    const field = nativeElement.querySelector<HTMLElement>('entity-fields :is(input, select, textarea)');
    if (field) this.keyboard?.offer(field);
    else FocusHelper.focusWithinNodes(nativeElement);
  }

  protected async submit(event: Event): Promise<void> {
    event.preventDefault();
    if (!(await this.pending.settled()) || !this.isComplete()) return;
    const form = this.form();
    if (form.check()) {
      this.asked()?.start(form.current());
      this.app.close();
    } else await this.fields()?.showErrors();
  }
}
