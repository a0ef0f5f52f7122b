import { CdkMenu, CdkMenuItemCheckbox, CdkMenuTrigger } from '@angular/cdk/menu';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import type { DropdownOption } from '#ui/frame/contract/popup';
import { TranslatePipe } from '#ui/widgets/translate';
import { selectionRules } from './option-rules';

/** A few choices side by side, such as the quick filters above a list. Those that don't fit go into a menu. */
@Component({
  selector: 'options-select',
  imports: [CdkMenu, CdkMenuItemCheckbox, CdkMenuTrigger, TranslatePipe],
  host: { class: 'line' },
  template: `
    <fieldset class="segments" [attr.aria-label]="label() || null">
      @for (option of options(); track $index) {
        <button
          #button
          type="button"
          [attr.aria-pressed]="selected().includes($index)"
          [disabled]="option.disabled"
          (click)="select($index)"
        >
          @if (option.iconCssClass; as icon) { <i [class]="'icon ' + icon" aria-hidden="true"></i> }
          {{ option.labelKey ? (option.labelKey | translate) : option.label }}
        </button>
      }
    </fieldset>
    @if (hidden().length) {
      <button class="btn btn-s" type="button" [attr.aria-pressed]="isHiddenSelected()" [cdkMenuTriggerFor]="more">
        {{ 'options.more' | translate }}<i class="icon icon-chevron-down" aria-hidden="true"></i>
      </button>
    }
    <ng-template #more>
      <div class="popup menu" cdkMenu>
        @for (index of hidden(); track index) {
          @let option = options()[index];
          <button
            class="menu-item"
            type="button"
            cdkMenuItemCheckbox
            [cdkMenuItemChecked]="selected().includes(index)"
            [attr.aria-current]="selected().includes(index)"
            (cdkMenuItemTriggered)="select(index)"
          >
            {{ option?.labelKey ? (option!.labelKey! | translate) : option?.label }}
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: `
    :host { min-width: 0; }
    /* What has no room is pushed into a second line, out of sight. */
    .segments { flex-wrap: wrap; row-gap: var(--space-2); overflow: hidden; height: var(--control); }
    .segments > button { display: inline-flex; align-items: center; gap: var(--space-2); }
    /* Words need what room there is. */
    @media (width < 500px) { .segments .icon { display: none; } }
  `,
})
export class OptionsSelectComponent<Value = unknown> {
  readonly options = input.required<readonly DropdownOption<Value>[]>();
  readonly values = input<readonly Value[]>([]);
  readonly mode = input<keyof typeof selectionRules>('single');
  readonly label = input('');
  readonly valuesChange = output<readonly Value[]>();

  protected readonly selected = computed(() => {
    const found = this.options().flatMap(({ value }, index) => (this.values().includes(value) ? index : []));
    return found.length || this.mode() === 'multiple' ? found : [0];
  });
  protected readonly hidden = signal<readonly number[]>([]);
  protected readonly isHiddenSelected = computed(() =>
    this.hidden().some((index) => this.selected().includes(index)),
  );
  private readonly buttons = viewChildren<ElementRef<HTMLElement>>('button');

  constructor() {
    afterRenderEffect(() => this.measure(this.buttons()));
    const observer = new ResizeObserver(() => this.measure(this.buttons()));
    observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  protected select(index: number): void {
    const selected = selectionRules[this.mode()](this.selected(), index);
    this.valuesChange.emit(selected.flatMap((at) => this.options()[at]?.value ?? []) as readonly Value[]);
  }

  private measure(buttons: readonly ElementRef<HTMLElement>[]): void {
    const tops = buttons.map(({ nativeElement }) => nativeElement.offsetTop);
    const hidden = tops.flatMap((top, index) => (top > (tops[0] ?? 0) ? index : []));
    if (hidden.join() !== this.hidden().join()) this.hidden.set(hidden);
  }
}
