import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { dialpadApp, type KeyReceiver } from '#features/calls/contract/dial-pad';
import { TranslateService } from '#foundation/contract/texts';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { InputSelectableService, WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { asLabel } from '#ui/frame/shared/hotkey-label';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { dialPlace, searchResultsApp } from '../contract/apps';
import { GlobalSearchService, SearchRequest } from '../contract/search';
import { injectSearchHint } from '../shared/search-hint';
import { injectCallTyped } from '../typed-number';
import { SearchHintsComponent } from './search-hints.component';

const resultsId = 'app.globalSearch.results';
const padId = 'app.dialpad';
/** People go on typing. */
const pauseMsecs = 500;

/** Finds everything by name, and calls numbers. The results open below while the keyboard stays here. */
@Component({
  selector: 'global-search',
  imports: [SearchHintsComponent, TooltipDirective, TranslatePipe],
  host: { class: 'ink', role: 'search', 'tour-step': 'general.globalSearch' },
  template: `
    <label class="with-icon search" [style.marginInlineStart.px]="offset()">
      <i class="icon icon-search" aria-hidden="true"></i>
      <input
        #field
        class="input"
        type="search"
        role="combobox"
        autocomplete="off"
        [maxLength]="longestTerm"
        [attr.aria-label]="hint() | translate"
        [attr.aria-expanded]="isOpen()"
        [attr.aria-controls]="isOpen() ? listId : null"
        [attr.aria-activedescendant]="search.focusedResult()"
        [placeholder]="hint() | translate"
        (input)="performSearchWithTimeout()"
        (click)="reopen()"
        (focus)="prepare()"
        (keydown)="press($event)"
      />
      @if (!term() && shortcut()) {
        <kbd class="end">{{ shortcut() }}</kbd>
      }
    </label>
    <search-hints />
    <button
      class="btn btn-icon btn-quiet"
      type="button"
      [attr.aria-pressed]="padOpen()"
      [text-tooltip]="'app.dialpad' | translate"
      (click)="togglePad()"
    >
      <i class="icon icon-keypad" aria-hidden="true"></i>
    </button>
  `,
  styles: `
    :host { display: flex; align-items: center; gap: var(--space-2); padding: 0 var(--space-2); height: 100%; }
    .search { flex: 0 1 23rem; container-type: inline-size; }
    /* The hint would stand upon the field's text. */
    @container (max-width: 18rem) {
      kbd.end { display: none; }
      .input.input { padding-inline-end: var(--space-2); text-overflow: ellipsis; }
    }
    search-hints { flex: none; margin-inline-start: auto; }
    .input::-webkit-search-cancel-button { display: none; }
  `,
})
export class GlobalSearchBoxComponent implements AppHooks, KeyReceiver {
  private readonly app = inject(AppRef);
  private readonly layout = inject(LayoutManager);
  protected readonly search = inject(GlobalSearchService);
  protected readonly listId = `${resultsId}-list`;
  private readonly links = inject(AppFromUrlOpenerService);
  private readonly keyboard = inject(WindowKeyboard);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly hint = injectSearchHint('app.globalsearch.search');
  protected readonly longestTerm = SearchRequest.searchTermMaxLength;
  private readonly texts = inject(TranslateService);
  private readonly hotkey = dataEventToSignal(
    inject(AppSettingsService).windowHotkeys.hotkeyFocusGlobalSearch,
  );
  protected readonly shortcut = computed(() => asLabel(this.hotkey(), this.texts).replaceAll(' + ', ' '));
  protected readonly term = signal('');
  private readonly callTyped = injectCallTyped(this.term);
  /** Shared with the results, which narrow it down to one kind. */
  private readonly request = signal(SearchRequest.empty);
  protected readonly isOpen = computed(() => !!this.layout.getAppRef(resultsId));
  protected readonly padOpen = computed(() => !!this.layout.getAppRef(padId));
  /** In the middle of the window, whatever stands beside it. */
  protected readonly offset = computed(() => {
    const { left = 0 } = this.app.layoutInfo().calculatedSpace ?? {};
    const fieldWidth = 368;
    return Math.max(0, (this.app.viewPortInfo().windowWidth - fieldWidth) / 2 - left);
  });
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    this.app.setTitle('app.globalsearch.search', undefined, 'icon-search');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 440 }, { width: 300 }],
      stretchable: true,
      layoutOn: ['Large', 'Medium'],
    });
    // Whoever has found something begins anew.
    effect(() => {
      if (this.request() === SearchRequest.empty) untracked(() => this.clear());
    });
    // In a window that has become narrow, the results would stand there without it.
    effect(() => {
      if (!this.layout.smallLayout() || !untracked(this.isOpen)) return;
      const term = untracked(this.term);
      untracked(() => this.clear());
      void this.searchWhereOneDials().then((app) => app?.instance.insertAtCursor(term, true));
    });
    const hotkeys = inject(HotkeyService);
    effect((onCleanup) => {
      const hotkey = this.hotkey();
      if (hotkey) onCleanup(hotkeys.register(hotkey, () => this.focus(), { ignoreGraceTime: true }));
    });
    const removers = [
      this.search.onFocusGlobalSearch.on(() => this.focus()),
      inject(InputSelectableService).register({
        appRef: this.app,
        globalPriority: 1,
        selectInputField: () => this.focus(),
        clearInputField: () => this.clear(),
      }),
    ];
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.timer);
      for (const remove of removers) remove();
    });
  }

  /** Where there is no room for the field, one searches where one dials. */
  focus(): void {
    if (untracked(this.layout.smallLayout)) {
      this.keyboard.openByKey(this.searchWhereOneDials());
      return;
    }
    const field = this.field().nativeElement;
    field.focus({ preventScroll: true });
    field.select();
  }

  private async searchWhereOneDials() {
    const { area, appId, type } = dialPlace;
    const app = await this.layout.openApp(area, appId, type);
    app?.focus(true);
    return app;
  }

  insertAtCursor(text: string, isTyped: boolean): void {
    if (!isTyped) return;
    const field = this.field().nativeElement;
    FocusHelper.typeAtCursor(this.keyboard, field, text);
    this.performSearchWithTimeout();
  }

  /** Whoever types on after Enter has to wait for nothing that is still to be loaded. */
  protected prepare(): void {
    searchResultsApp.load().catch(() => {});
  }

  protected performSearchWithTimeout(): void {
    this.term.set(this.field().nativeElement.value);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      // Whoever writes elsewhere by now would have the results over it.
      const { activeElement } = document;
      const isElsewhere =
        activeElement !== this.field().nativeElement && FocusHelper.isTextField(activeElement);
      if (!isElsewhere) void this.updateSearchInPopup();
    }, pauseMsecs);
  }

  protected reopen(): void {
    if (this.term().trim() && !this.isOpen()) void this.updateSearchInPopup();
  }

  protected press(event: KeyboardEvent): void {
    const steps = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (steps && this.isOpen()) {
      event.preventDefault();
      this.search.moveResultItemFocus(steps);
    } else if (event.key === 'Enter') {
      event.preventDefault();
      this.keyboard.waitFor(this.enter());
    } else if (event.key === 'Escape' && this.term()) {
      event.preventDefault();
      this.clear();
    }
  }

  /** Its keys write into the field, and so does the keyboard of whoever has opened it. */
  protected async togglePad(): Promise<void> {
    if (this.padOpen()) this.layout.remove(padId);
    else {
      await this.layout.openApp('LeftBar', padId, dialpadApp);
      this.focus();
    }
  }

  /** Whoever is quicker than the pause gets what was typed, not what was found before. */
  private async enter(): Promise<void> {
    const isSeen = this.isOpen() && untracked(this.request).searchTerm.trim() === this.term().trim();
    if (!isSeen) {
      if (await this.callTyped(() => this.clear())) return;
      await this.updateSearchInPopup();
    }
    this.search.selectFocusedResultItem(isSeen);
  }

  private async updateSearchInPopup(): Promise<void> {
    clearTimeout(this.timer);
    const term = this.term();
    if (!term.trim()) {
      this.layout.remove(resultsId);
      return;
    }
    if (this.links.openMyUrl(term)) {
      this.clear();
      return;
    }
    const isOpen = untracked(this.isOpen);
    // Whoever comes back later wants to find everything again.
    this.request.update(({ objectTypes, searchFilters }) =>
      isOpen ? new SearchRequest(objectTypes, term, searchFilters) : new SearchRequest(undefined, term),
    );
    if (!isOpen) {
      // Such as a card below a pointer that nobody moves while they type.
      this.layout.closeAllPopups();
      // The menu would lie over them.
      for (const menu of this.layout.getAllAppRefs('Navigation')) menu.close();
      await this.layout.openPopup(this.field().nativeElement, resultsId, searchResultsApp, this.request);
    }
  }

  private clear(): void {
    this.field().nativeElement.value = '';
    this.term.set('');
    this.layout.remove(resultsId);
  }
}
