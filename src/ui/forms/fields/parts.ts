import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { afterRenderEffect, Component, Directive, ElementRef, inject, input } from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { AnyField } from './form-field';

/** A button that only helps its field: the Tab key passes it by, and after a click one goes on in the field. */
@Directive({
  selector: '[helps-field]',
  host: { tabindex: '-1', '(mousedown)': '$event.preventDefault()', '(click)': 'leadToField()' },
})
export class HelpsFieldDirective {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly keyboard = inject(WindowKeyboard, { optional: true });

  protected leadToField(): void {
    const field = this.element.closest('.field, .setting');
    this.keyboard?.offer(field?.querySelector<HTMLElement>('input, select, textarea'));
  }
}

/** The name of a field, with what can be done to any field: take back a change, choose among different values. */
@Component({
  selector: 'c-label',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, HelpsFieldDirective, TooltipDirective, TranslatePipe],
  template: `
    @let field = labelData();
    @if (field.labelText(); as text) {
      <span class="line">
        <label [id]="field.id + '-label'" [attr.for]="field.id">{{ text }}{{ field.isRequired() ? ' *' : '' }}</label>
        @if (!field.editing() && field.alternatives().length) {
          <button class="btn btn-quiet btn-s" type="button" [cdkMenuTriggerFor]="present">
            {{ 'form.showValues' | translate }}<i class="icon icon-chevron-down" aria-hidden="true"></i>
          </button>
        } @else if (field.editing() && !field.isDisabled() && (field.choices().length || field.canClear())) {
          <button class="btn btn-quiet btn-s" type="button" [cdkMenuTriggerFor]="values">
            {{ 'form.chooseForAll' | translate }}<i class="icon icon-chevron-down" aria-hidden="true"></i>
          </button>
        }
        @if (field.canUndo()) {
          <button
            helps-field
            class="btn btn-icon btn-quiet btn-s"
            type="button"
            [text-tooltip]="field.undoText()"
            (click)="field.reset()"
          >
            <i class="icon icon-undo" aria-hidden="true"></i>
          </button>
        }
      </span>
    }
    @if (field.line() && field.hint(); as text) {
      <small [id]="field.id + '-hint'">{{ text }}</small>
    }
    <ng-template #present>
      <div class="popup menu" cdkMenu>
        @for (value of field.alternatives(); track $index) {
          <button class="menu-item" type="button" cdkMenuItem>{{ field.textOf(value) || '–' }}</button>
        }
      </div>
    </ng-template>
    <ng-template #values>
      <div class="popup menu" cdkMenu>
        @if (field.canClear()) {
          <button class="menu-item" type="button" cdkMenuItem (cdkMenuItemTriggered)="field.clear()">
            {{ 'generic.multiselect.delete' | translate }}
          </button>
        }
        @for (value of field.choices(); track $index) {
          <button class="menu-item" type="button" cdkMenuItem (cdkMenuItemTriggered)="field.setValue(value)">
            {{ field.textOf(value) }}
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: `
    label { font-weight: var(--weight-strong); }
    :host-context(.setting) label { font-weight: inherit; }
    .btn-s { margin-block: -0.25rem; }
  `,
})
export class LabelComponent {
  readonly labelData = input.required<AnyField>();
}

/** What is wrong with a field, or else what there is to know about it. */
@Component({
  selector: 'field-notes',
  host: { class: 'field', '[id]': "of().id + '-notes'", '[style.display]': "isThere() ? null : 'none'" },
  template: `
    @for (line of of().errorLines(); track line) {
      <span class="error" role="alert"><i class="icon icon-error" aria-hidden="true"></i>{{ line }}</span>
    } @empty {
      @if (hint(); as text) {
        <span class="hint">{{ text }}</span>
      }
    }
  `,
  styles: ':host { grid-column: 1 / -1; }',
})
export class FieldNotesComponent {
  readonly of = input.required<AnyField>();
  /** How to write something helps only who writes; what a company says about its own field helps everybody. */
  protected readonly hint = () => {
    if (this.of().line()) return undefined;
    return this.of().editing() ? this.of().hint() : this.of().state()?.description?.custom?.description;
  };
  protected readonly isThere = () => this.of().hasErrors() || !!this.hint();

  constructor() {
    // Whoever can't see them hears them with the field, whatever kind it is.
    afterRenderEffect(() => {
      const { editing, id } = this.of();
      const field = editing() ? document.getElementById(id) : null;
      if (this.isThere()) field?.setAttribute('aria-describedby', `${id}-notes`);
      else field?.removeAttribute('aria-describedby');
    });
  }
}
