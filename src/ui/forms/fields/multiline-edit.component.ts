import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  Injector,
  inject,
  input,
  type TemplateRef,
} from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { AnyEntity, FormField } from '../contract/entity-screen';
import { inlineTypeOf } from '../contract/fields';
import { readPath } from '../state/paths';
import { rowLines } from '../state/row-lines';
import { FormFieldBase } from './form-field';
import { MultiselectActionComponent } from './multiselect-action.component';
import { FieldNotesComponent, LabelComponent } from './parts';
import { fieldsInRows, rowSpecs } from './row-fields';

/** A list of objects inside the entity, such as the numbers of a line, each with fields of its own. */
@Component({
  selector: 'multiline-edit',
  imports: [
    NgTemplateOutlet,
    LabelComponent,
    FieldNotesComponent,
    MultiselectActionComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    <c-label [labelData]="this" />
    <multiselect-action [of]="this" />
    @if (placeholderText()) { <p class="muted">{{ shownText() }}</p> }
    @for (line of lines(); track (line.isGone ? 'gone ' + line.origin : line.at)) {
      @let at = line.at;
      <div class="entry-row">
        @if (line.isGone) {
          @let row = before()[line.origin!]!;
          <span class="muted cut">{{ 'multiline-edit.removed' | translate: nameOf(row) || '#' + (line.origin! + 1) }}</span>
          <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="'form.undo' | translate" (click)="restore(at, line.origin!, row)">
            <i class="icon icon-undo" aria-hidden="true"></i>
          </button>
        } @else {
          <div class="stack">
            @for (spec of rows()[at]; track spec.field) {
              <ng-container [ngTemplateOutlet]="rowField()" [ngTemplateOutletContext]="{ $implicit: spec }" />
            }
          </div>
          @if (editing() && !isDisabled()) {
            <span class="line">
              @if (line.origin === undefined && before().length) { <small class="muted">{{ 'generic.new' | translate }}</small> }
              @if (moveAllowed() && at > 0) {
                <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="'multiline-edit.up' | translate" (click)="move(at, -1)">
                  <i class="icon icon-up" aria-hidden="true"></i>
                </button>
              }
              @if (moveAllowed() && at < rows().length - 1) {
                <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="'multiline-edit.down' | translate" (click)="move(at, 1)">
                  <i class="icon icon-down" aria-hidden="true"></i>
                </button>
              }
              @if (isNullable() || rows().length > 1) {
                <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="'form.removeValue' | translate" (click)="remove(at)">
                  <i class="icon icon-delete" aria-hidden="true"></i>
                </button>
              }
            </span>
          }
        }
      </div>
    }
    @if (editing() && !isDisabled()) {
      <button class="btn btn-quiet btn-s flush add" type="button" (click)="add()">
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'generic.add' | translate }}
      </button>
    }
    <field-notes [of]="this" />
  `,
  styles: `
    .entry-row {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: var(--space-2);
      padding: var(--space-3) 0;
      border-top: 1px solid var(--border);
    }
    .entry-row > .line { align-self: start; --gap: 0; }
    .add { width: fit-content; }
  `,
})
export class MultilineEditComponent extends FormFieldBase<readonly object[]> {
  /** What is shown of each row; all that is described, unless given. */
  readonly rowFields = input<readonly (string | FormField<AnyEntity>)[]>();
  /** Draws one of them, in the control that fits. */
  readonly rowField = input.required<TemplateRef<{ readonly $implicit: FormField<AnyEntity> }>>();
  /** What a new row begins with, where that is not the usual. */
  readonly newRow = input<() => object>();
  /** Where the order means something. */
  readonly moveAllowed = input(true);

  private readonly injector = inject(Injector);
  private readonly keyboard = inject(WindowKeyboard, { optional: true });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly list = computed(() => ({ field: this.field() ?? '', rowFields: this.rowFields() }));
  protected readonly rows = computed(() => {
    const form = this.form?.state();
    return form ? fieldsInRows(this.list(), form) : [];
  });

  /** What the list held before all changes; a list that was empty has only new rows. */
  protected readonly before = computed(() => this.state()?.original() ?? []);
  protected readonly lines = computed(() => {
    const state = this.state();
    const canRestore = this.editing() && state?.modified() && state.action() === 'Replace';
    const origins = state?.origins() ?? this.rows().map((_, at) => at);
    return rowLines(origins, canRestore ? this.before().length : 0);
  });

  protected override readonly canUndoByKey = false;

  override textOf(rows: readonly object[] | undefined): string {
    return this.texts.getTranslation('form.title.several', rows?.length ?? 0);
  }

  protected add(): void {
    const type = this.type();
    const row = type && inlineTypeOf(type)?.type;
    const added = this.newRow()?.() ?? (row ? new row() : {});
    const origins = this.state()?.origins() ?? [];
    this.change([...(this.current() ?? []), added], [...origins, undefined]);
    this.keyboard?.waitFor();
    afterNextRender({ read: () => this.beginNewRow() }, { injector: this.injector });
  }

  /** It is written at once, and may begin below what is in sight. */
  private beginNewRow(): void {
    const row = [...this.element.querySelectorAll<HTMLElement>('.entry-row')].at(-1);
    row?.scrollIntoView({ block: 'nearest' });
    row?.querySelector<HTMLElement>('input, select, textarea')?.focus();
  }

  protected remove(index: number): void {
    this.arrange((rows) => rows.toSpliced(index, 1));
  }

  protected move(index: number, by: number): void {
    this.arrange((rows) => rows.toSpliced(index, 1).toSpliced(index + by, 0, rows[index]!));
  }

  protected restore(at: number, origin: number, row: object): void {
    const origins = this.state()?.origins() ?? [];
    this.change((this.current() ?? []).toSpliced(at, 0, row), origins.toSpliced(at, 0, origin));
  }

  /** By the first text in it. */
  protected nameOf(row: object): string {
    const form = this.form?.state();
    const specs = form ? rowSpecs(this.list(), form) : [];
    const values = specs.map(({ field }) => readPath(row, field));
    return values.find((value): value is string => typeof value === 'string' && !!value.trim()) ?? '';
  }

  private arrange(order: <T>(rows: readonly T[]) => readonly T[]): void {
    this.change(order(this.current() ?? []), order(this.state()?.origins() ?? []));
  }

  /** What was wrong in a row is no longer found under its number. */
  private change(rows: readonly object[], origins: readonly (number | undefined)[]): void {
    this.form?.state().forgetRefused(`${this.field()}[`);
    if (this.keepsAll(!rows.length)) return;
    this.setValue(rows);
    if (this.state()?.modified()) this.state()?.setOrigins(origins);
  }
}
