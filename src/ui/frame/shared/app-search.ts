import {
  ChangeDetectorRef,
  Component,
  computed,
  ElementRef,
  effect,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { InputSelectableService } from '../contract/keyboard';
import type { AppRef } from '../contract/layout';
import { FocusHelper } from './focus-helper';

/** An app's search: a button that becomes a field, wherever the app's name stands. */
@Component({
  selector: 'app-search',
  imports: [GenericSearchComponent, TooltipDirective, TranslatePipe],
  host: { '[class.grow]': 'open()', '(keydown)': 'press($event)', '(focusout)': 'leave($event)' },
  template: `
    @if (open()) {
      <generic-search
        [searchText]="app().searchTerm()"
        [placeholderText]="placeholder()"
        [loading]="app().titleFunctions().queryPending?.() ?? false"
        [found]="app().titleFunctions().results?.()"
        (searchChanged)="app().searchTerm.set($event)"
      />
    } @else {
      <button
        #button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'generic.search.verb' | translate"
        (click)="start()"
      >
        <i class="icon icon-search" aria-hidden="true"></i>
      </button>
    }
  `,
})
export class AppSearchComponent {
  readonly app = input.required<AppRef>();
  /** The field is always there. */
  readonly fixed = input(false);
  readonly placeholder = input('');

  protected readonly open = computed(() => this.fixed() || this.app().searchActive());
  private readonly field = viewChild(GenericSearchComponent);
  private readonly button = viewChild<ElementRef<HTMLButtonElement>>('button');
  private readonly changes = inject(ChangeDetectorRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** In which somebody was writing. */
  private before: HTMLElement | undefined;

  constructor() {
    const typing = inject(InputSelectableService, { optional: true });
    effect((onCleanup) => {
      const selectable = {
        appRef: this.app(),
        globalPriority: 0,
        selectInputField: () => this.start(),
        clearInputField: () => this.stop(),
      };
      onCleanup(typing?.register(selectable) ?? (() => {}));
    });
  }

  /** Ready at once, so that the letter that led here is the first one of the search. */
  start(): void {
    const { appId, layoutInfo, layoutManager, searchActive } = untracked(this.app);
    // Nobody would see what is found.
    if (untracked(layoutInfo).minimized) layoutManager.selectApp(appId);
    const { activeElement } = document;
    if (!untracked(this.open))
      this.before = FocusHelper.isTextField(activeElement) ? activeElement : undefined;
    searchActive.set(true);
    this.changes.detectChanges();
    untracked(this.field)?.focus();
  }

  protected press(event: KeyboardEvent): void {
    if (!this.open()) return;
    if (event.key !== 'Escape') this.app().titleFunctions().searchKeyboardEvent?.(event);
    else if (this.app().searchTerm() || !this.fixed()) {
      // The popup around it stays open.
      event.preventDefault();
      this.stop();
    }
  }

  /** An empty field has done its work. */
  protected leave({ target, relatedTarget }: FocusEvent): void {
    // The button loses the keyboard too, by making room for the field.
    if (!(target as Element).closest('generic-search')) return;
    const stays = relatedTarget instanceof Node && this.host.contains(relatedTarget);
    if (!stays && !this.app().searchTerm()) this.app().searchActive.set(false);
  }

  private stop(): void {
    const hadKeyboard = this.host.contains(document.activeElement);
    this.app().searchTerm.set('');
    this.app().searchActive.set(false);
    this.changes.detectChanges();
    const next = this.before?.checkVisibility() ? this.before : untracked(this.button)?.nativeElement;
    if (hadKeyboard) next?.focus({ preventScroll: true });
  }
}
