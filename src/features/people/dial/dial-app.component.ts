import {
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  signal,
  untracked,
  ViewContainerRef,
  viewChild,
} from '@angular/core';
import { CallClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { OwnAutomaticCallbackRequestsComponent, OwnCallbacks } from '#features/call-screens/shared/callbacks';
import { QuickDialComponent } from '#features/call-screens/shared/quick-dial';
import type { KeyReceiver } from '#features/calls/contract/dial-pad';
import { QuickdialService } from '#features/calls/contract/quick-dial';
import { DialpadComponent } from '#features/calls/shared/dialpad.component';
import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { InputSelectableService, WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TabDirective, TabPanelDirective, TabsDirective } from '#ui/widgets/tabs';
import { TranslatePipe } from '#ui/widgets/translate';
import { searchResultsApp } from '../contract/apps';
import { popupForDialCard } from '../contract/dial-card';
import { GlobalSearchService, SearchRequest } from '../contract/search';
import { observeRedials, type RedialEntry } from '../search/redials';
import { AvatarComponent } from '../shared/avatar.component';
import { DialButtonsComponent } from '../shared/dial-buttons.component';
import { injectSearchHint } from '../shared/search-hint';
import { injectCallTyped, injectTypedNumber } from '../typed-number';
import { DialTabsComponent } from './dial-tabs.component';

const log = getLogger('DialApp');
const pauseMsecs = 500;
const holdMsecs = 600;
const noPasteMsecs = 1500;

/** Where the user dials: a field for numbers and names, the keys of a telephone, and whom they have called before. */
@Component({
  selector: 'dial-app',
  imports: [
    DialButtonsComponent,
    DialpadComponent,
    DialTabsComponent,
    KeyListDirective,
    KeyListItemDirective,
    OwnAutomaticCallbackRequestsComponent,
    AvatarComponent,
    PopupAnchorDirective,
    QuickDialComponent,
    TabDirective,
    TabPanelDirective,
    TabsDirective,
    TranslatePipe,
  ],
  host: { 'tour-step': 'DialApp' },
  templateUrl: './dial-app.component.html',
  styleUrl: './dial-app.component.css',
})
export class DialAppComponent implements AppHooks, KeyReceiver {
  private readonly app = inject(AppRef);
  private readonly links = inject(AppFromUrlOpenerService);
  private readonly search = inject(GlobalSearchService);
  private readonly keyboard = inject(WindowKeyboard);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('searchBox');
  private readonly results = viewChild.required('results', { read: ViewContainerRef });

  protected readonly small = this.app.layoutManager.smallLayout;
  protected readonly longestTerm = SearchRequest.searchTermMaxLength;
  protected readonly searchTerm = signal('');
  /** None as long as nothing is to be found. */
  private readonly searchSettings = signal<SearchRequest>(SearchRequest.empty);
  private readonly searching = computed(() => this.searchSettings().hasSearchTerm);
  private readonly isSearched = computed(() => this.searchSettings().searchTerm === this.searchTerm());
  private readonly typed = injectTypedNumber(() => this.searchSettings().searchTerm);
  private readonly callTyped = injectCallTyped(this.searchTerm);
  /** Until the server has answered, a number counts as one. */
  protected readonly cannotCall = computed(() => this.isSearched() && !this.typed.canCall());
  protected readonly isNumber = computed(() => PhonenumberHelper.isValidPhoneNumber(this.searchTerm()));
  /** Also for what only begins a number, such as a star; names need another keyboard. */
  protected readonly showsKeys = computed(() => this.isNumber() || !/\p{L}/u.test(this.searchTerm()));
  protected readonly selectedBottomTab = signal<'redial' | 'quickdial' | 'callbacks'>('redial');
  private readonly history = new CallClientService(inject(ApiClientService));
  /** Whoever can't have them still dials. */
  protected readonly redials = latestOf(() => observeRedials(this.history));
  protected readonly hint = injectSearchHint('app.globalsearch.search');
  protected readonly quickDials = dataEventToSignal(inject(QuickdialService).quickdials);
  private readonly callbacks = inject(OwnCallbacks).count;
  protected readonly bottomTabs = computed(() => [
    { name: 'redial', label: 'app.globalsearch.redial' },
    ...(this.quickDials()?.length ? [{ name: 'quickdial', label: 'quickdial.key' }] : []),
    ...(this.callbacks() ? [{ name: 'callbacks', label: 'people.dial.callbacks' }] : []),
  ]);
  private timer?: ReturnType<typeof setTimeout>;
  private holdTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    this.app.setTitle('dial.title', undefined, 'icon-keypad');
    this.app.setLayoutingPreferences({ sizes: [{ width: 350, height: 600 }] });
    effect((onCleanup) => {
      if (!this.searching()) return;
      const opened = untracked(() =>
        this.app.layoutManager.createInlineApp(searchResultsApp, `${this.app.appId}-results`, {
          component: this.results(),
          ownerAppId: this.app.appId,
          settings: this.searchSettings,
        }),
      );
      onCleanup(() => void opened.then((results) => results?.close()));
    });
    // Whoever has called somebody from the results begins anew.
    effect(() => {
      if (this.searchSettings() === SearchRequest.empty) untracked(() => this.clearSearchBox());
    });
    // Also on a phone with a keyboard of its own, where nothing else leads to the field.
    const typing = inject(InputSelectableService).register({
      appRef: this.app,
      globalPriority: 0,
      selectInputField: () => this.field().nativeElement.focus(),
      clearInputField: () => this.clearSearchBox(),
    });
    inject(DestroyRef).onDestroy(() => {
      typing();
      clearTimeout(this.timer);
    });
  }

  focus(): void {
    this.keyboard.give(this.field().nativeElement);
  }

  insertAtCursor(text: string, isTyped = true): void {
    if (!isTyped) return;
    const field = this.field().nativeElement;
    FocusHelper.typeAtCursor(this.keyboard, field, text);
    this.onSearchboxInput();
  }

  onSearchboxInput(): void {
    this.searchTerm.set(this.field().nativeElement.value);
    clearTimeout(this.timer);
    if (this.searchTerm()) this.timer = setTimeout(() => this.find(), pauseMsecs);
    // The empty one would clear the field once more, and what is typed until then.
    else this.searchSettings.set(new SearchRequest());
  }

  protected press(event: KeyboardEvent): void {
    const steps = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (steps) this.search.moveResultItemFocus(steps);
    else if (event.key === 'Enter') {
      void this.enter();
    } else if (event.key === 'Escape' && this.searchTerm()) this.clearSearchBox();
    else return;
    event.preventDefault();
    event.stopPropagation();
  }

  private async enter(): Promise<void> {
    if (this.isSearched()) this.search.selectFocusedResultItem(true);
    else if (!(await this.callTyped(() => this.clearSearchBox()))) this.find();
  }

  protected clearOnHold(): void {
    this.endHold();
    this.holdTimer = setTimeout(() => this.clearSearchBox(), holdMsecs);
  }

  protected endHold(): void {
    clearTimeout(this.holdTimer);
  }

  protected backspace(): void {
    const field = this.field().nativeElement;
    this.focus();
    field.value = field.value.slice(0, -1);
    this.onSearchboxInput();
    this.justDeleted.set(true);
    clearTimeout(this.deletedTimer);
    this.deletedTimer = setTimeout(() => this.justDeleted.set(false), noPasteMsecs);
  }

  /** Whoever taps once too often must not paste with the button that follows in the same place. */
  protected readonly justDeleted = signal(false);
  private deletedTimer?: ReturnType<typeof setTimeout>;

  /** With a finger, a number from elsewhere is hard to bring here. */
  protected readonly canPaste = PlatformInfo.isTouch() && !!navigator.clipboard?.readText;

  protected async paste(): Promise<void> {
    try {
      this.insertAtCursor((await navigator.clipboard.readText()).trim().slice(0, this.longestTerm));
    } catch (error) {
      log.reason('Nothing was pasted', error)();
    }
  }

  protected clearSearchBox(): void {
    this.field().nativeElement.value = '';
    this.onSearchboxInput();
  }

  protected cardOf = ({ number, personId, companyId }: RedialEntry) =>
    popupForDialCard(() => ({ phoneNumber: number, personId, companyId }));

  private find(): void {
    clearTimeout(this.timer);
    const term = this.searchTerm();
    if (!term) return;
    if (this.links.openMyUrl(term)) this.clearSearchBox();
    else this.searchSettings.set(new SearchRequest(undefined, term));
  }
}
