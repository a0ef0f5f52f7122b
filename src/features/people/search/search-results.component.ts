import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { contactApp } from '#features/admin-organisation/contract/apps';
import { QuickDialComponent } from '#features/call-screens/shared/quick-dial';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { QuickdialService } from '#features/calls/contract/quick-dial';
import { openTopic } from '#features/documentation/contract/search';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { TranslateService } from '#foundation/contract/texts';
import { InputSelectableService, WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { NavigationService } from '#ui/frame/contract/navigation';
import { lineText } from '#ui/frame/contract/notification';
import { errorLines } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { keepPlaces } from '#ui/widgets/aim';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { TranslatePipe } from '#ui/widgets/translate';
import { injectAddToContact } from '../add-to-contact/offer';
import type { VcardPhoneNumber } from '../contract/dial-card';
import {
  type ContactListType,
  GlobalSearchService,
  type SearchObjectType,
  SearchRequest,
  type SearchResultCategory,
} from '../contract/search';
import { DialCardViewComponent } from '../dial-card/dial-card-view.component';
import { AvatarComponent } from '../shared/avatar.component';
import { OpenPersonService } from '../shared/open-person';
import { injectOutsideCompany } from '../shared/outside-company';
import { RoomAvatarComponent } from '../shared/room-avatar.component';
import { injectSendFax } from '../shared/send-fax';
import { injectTypedNumber } from '../typed-number';
import { describeResult, type ResultView } from './describe-result';
import { withoutRepetitions } from './repetitions';
import {
  dialoutPlace,
  faxPlace,
  firstPlace,
  headerId,
  isSamePlace,
  movePlace,
  placesIn,
  type ResultPlace,
} from './result-ring';

interface Answer {
  readonly request?: SearchRequest;
  readonly found: readonly SearchResultCategory[];
}

interface Row extends ResultView {
  readonly place: ResultPlace;
}

/** What was found, by kind, and beside it everything about the result that is chosen. The field keeps the keyboard. */
@Component({
  selector: 'global-search-results',
  imports: [
    AvatarPictureComponent,
    RoomAvatarComponent,
    DialCardViewComponent,
    AvatarComponent,
    QuickDialComponent,
    TranslatePipe,
  ],
  host: { '[class.small]': 'small()', '(keydown.escape)': 'backToField($event)' },
  templateUrl: './search-results.component.html',
  styleUrl: './search-results.component.css',
})
export class GlobalSearchResultsComponent implements AppHooks {
  protected readonly app = inject<AppRef<SearchRequest>>(AppRef);
  private readonly search = inject(GlobalSearchService);
  private readonly companyOf = injectOutsideCompany();
  private readonly texts = inject(TranslateService);
  private readonly layout = inject(LayoutManager);
  private readonly navigation = inject(NavigationService);
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly opening = inject(OpenPersonService);
  private readonly calls = inject(CallInitiationHelper);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly card = viewChild(DialCardViewComponent);
  private readonly keyboard = inject(WindowKeyboard, { optional: true });

  protected readonly small = computed(() => this.app.inlineApp || this.layout.smallLayout());
  protected readonly term = computed(() =>
    PhonenumberHelper.readNumber(this.app.appSettings().searchTerm).trim(),
  );
  private readonly typed = injectTypedNumber(this.term);
  private readonly isPlain = computed(() => PhonenumberHelper.isPlainNumber(this.term()));
  protected readonly isNumber = computed(
    () => this.typed.canCall() && (this.isPlain() || (!this.loading() && !this.categories().length)),
  );
  private readonly openFax = injectSendFax();
  /** What can be done with a number, whoever it belongs to. */
  protected readonly forNumber = computed(() => {
    if (!this.isNumber()) return [];
    const owner = this.typed.resolved()?.displayName;
    const call = { place: dialoutPlace, icon: 'phone', labelKey: 'people.call', owner };
    const fax = { place: faxPlace, icon: 'fax', labelKey: 'people.fax', owner: undefined };
    return this.openFax && !PhonenumberHelper.isSpecialNumber(this.term()) ? [call, fax] : [call];
  });

  private readonly answer = signal<Answer>({ found: [] });
  private readonly found = computed(() => this.answer().found);
  protected readonly categories = keepPlaces(
    () =>
      withoutRepetitions(this.found())
        .filter(({ result, failed, hasMore }) => result.length > 0 || failed || hasMore)
        .map((category) => ({
          ...category,
          words: this.answer().request?.searchTerm,
          rows: category.result.map(
            (item): Row => ({
              ...describeResult(category.typeName, item, this.companyOf),
              place: { type: category.typeName, id: category.id(item) ?? '' },
            }),
          ),
        })),
    // Nothing stays that only former words have found.
    ({ typeName, words }) => `${typeName} ${words}`,
  );
  protected readonly resultCount = computed(
    () => this.forNumber().length + this.categories().flatMap(({ rows }) => rows).length,
  );
  protected readonly loading = computed(() => this.found().some(({ loading }) => loading));
  protected readonly contactKinds = [
    { type: 'Both', labelKey: 'presence.menu.all' },
    { type: 'Company', labelKey: 'app.company.list' },
    { type: 'Person', labelKey: 'app.person.list' },
  ] as const;
  protected readonly contactsOnly = computed(() => {
    const { objectTypes } = this.app.appSettings();
    return objectTypes?.length === 1 && objectTypes[0] === 'Contact';
  });
  protected readonly contactFilter = computed(
    () => this.app.appSettings().searchFilters?.[0]?.textFilter ?? 'Both',
  );
  /** How many there are, if not all of them are listed. */
  protected readonly contactCount = computed(() => {
    const contacts = this.found().find(({ typeName }) => typeName === 'Contact');
    return contacts?.hasMore ? contacts.fullCount : undefined;
  });
  private readonly adding = injectAddToContact();
  /** Where there is no room for a dial card, which offers the same. */
  protected readonly canAddToContact = computed(
    () => this.small() && this.isNumber() && this.adding.canAddToContact(this.term()),
  );
  private readonly places = computed(() =>
    placesIn(
      this.categories(),
      this.forNumber().map(({ place }) => place),
    ),
  );

  /** Where the arrow keys are; it stays with its result while others come and go. */
  private readonly wanted = signal<ResultPlace | undefined>(undefined);
  /** Whose card somebody has gone to, who keeps it though others are found above; what is typed next begins anew. */
  private readonly used = linkedSignal<string, ResultPlace | undefined>({
    source: this.term,
    computation: () => undefined,
  });
  protected readonly focused = computed(() => {
    const places = this.places();
    const find = (wanted?: ResultPlace) => places.find((place) => isSamePlace(place, wanted));
    return find(this.wanted()) ?? find(this.used()) ?? firstPlace(places);
  });
  protected readonly selectedItem = computed(
    (): Row | undefined => {
      const focused = this.focused();
      if (isSamePlace(focused, dialoutPlace)) {
        const target = { phoneNumber: this.term(), options: { noOneClickDial: true } };
        return { name: this.term(), place: dialoutPlace, target };
      }
      if (isSamePlace(focused, faxPlace)) return { name: this.term(), icon: 'fax', place: faxPlace };
      return this.categories()
        .flatMap(({ rows }) => rows)
        .find(({ place }) => isSamePlace(place, focused));
    },
    { equal: (a, b) => isSamePlace(a?.place, b?.place) && a?.name === b?.name },
  );
  /** Whose first result is to be chosen as soon as it is known. */
  private readonly hurried = signal<SearchRequest | undefined>(undefined);
  /** Nothing can come above the first result any more. */
  private readonly isSettled = computed(() => {
    const found = this.found();
    const first = found.findIndex(({ typeName }) => typeName === this.focused()?.type);
    return !found.slice(0, first < 0 ? undefined : first).some(({ loading }) => loading);
  });
  /** The arrow keys reach its name, too. */
  protected readonly focusedCategory = computed(() => {
    const focused = this.focused();
    return this.categories().find(({ typeName }) => isSamePlace(focused, this.headerPlace(typeName)));
  });
  protected readonly quickDials = dataEventToSignal(inject(QuickdialService).quickdials);
  /** Seen from a small window, the results or one of them fill it. */
  protected readonly showsDetails = signal(false);

  constructor() {
    this.app.setLayoutingPreferences({
      // A window that is zoomed in has little room, and the field above has to stay in sight.
      sizes: [800, 640, 480, 400].flatMap((width) =>
        [561, 434, 300, 240].map((height) => ({ width, height })),
      ),
      preferPopupPlacement: ['Bottom', 'BottomLeftAligned', 'BottomRightAligned'],
      preventAppFocus: true,
      disableScroll: true,
    });
    effect((onCleanup) => {
      const request = this.app.appSettings();
      const running = untracked(() =>
        this.search.search(request, 10, 5, (found) => this.answer.set({ request, found })),
      );
      onCleanup(() => running.cancel());
    });
    effect(() => {
      this.term();
      // Every search finds categories, so their names would never let go.
      this.wanted.update((place) => (place?.id === headerId ? undefined : place));
    });
    effect((onCleanup) => {
      const removers = [
        this.search.onMoveResultItemFocus.on((steps) => this.moveResultItemFocus(steps)),
        this.search.onSelectOpenResultItem.on((isSeen) => {
          if (isSeen && untracked(this.focused)) this.choose(untracked(this.selectedItem));
          else this.hurried.set(untracked(this.app.appSettings));
        }),
      ];
      onCleanup(() => {
        for (const remove of removers) remove();
      });
    });
    // What one types after the choice belongs to what is chosen, though it isn't known yet.
    effect((onCleanup) => {
      if (!this.hurried()) return;
      const { promise, resolve } = Promise.withResolvers<void>();
      this.keyboard?.waitFor(promise);
      onCleanup(resolve);
    });
    effect(() => {
      const request = this.hurried();
      // Whoever changes what they look for no longer wants it.
      const isWanted = !!request && request === this.app.appSettings();
      if (isWanted && (request !== this.answer().request || !this.isSettled())) return;
      this.hurried.set(undefined);
      if (isWanted) untracked(() => this.choose(this.selectedItem()));
    });
    effect(() => {
      const focused = this.focused();
      this.search.focusedResult.set(focused && this.idOf(focused));
      this.host.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
    });
    const typing = this.app.inlineApp
      ? undefined
      : inject(InputSelectableService, { optional: true })?.register({
          appRef: this.app,
          globalPriority: 0,
          selectInputField: () => this.search.focusGlobalSearch(),
        });
    inject(DestroyRef).onDestroy(() => {
      typing?.();
      this.search.focusedResult.set(undefined);
    });
  }

  /** The field is empty after a restart. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring && !this.app.inlineApp) this.app.close();
  }

  /** From there, Escape ends the search. */
  protected backToField(event: Event): void {
    if (this.app.inlineApp || event.defaultPrevented) return;
    event.preventDefault();
    this.search.focusGlobalSearch();
  }

  /** The way it came from the results, unless somebody moves in a text. */
  protected backToResults(event: Event): void {
    if (!(event.target as Element).matches('input, select')) this.backToField(event);
  }

  /** A click on a result leaves the keyboard in the field, or brings it back there. */
  protected keepKeyboard(event: Event): void {
    if (this.small()) return;
    event.preventDefault();
    if (this.host.contains(document.activeElement)) this.search.focusGlobalSearch();
  }

  protected idOf(place: ResultPlace): string {
    return `${this.app.appId}-${this.places().findIndex((other) => isSamePlace(other, place))}`;
  }

  protected isFocused(place: ResultPlace): boolean {
    return isSamePlace(this.focused(), place);
  }

  protected failureOf({ failure }: SearchResultCategory): string {
    const lines = errorLines(failure).map((line) => lineText(this.texts, line));
    return lines.join(' ') || this.texts.getTranslation('generic.error.errorResponse');
  }

  protected headerPlace = (type: SearchObjectType): ResultPlace => ({ type, id: headerId });

  protected useCard(): void {
    this.used.set(untracked(this.focused));
  }

  private moveResultItemFocus(steps: number): void {
    this.wanted.set(movePlace(untracked(this.places), untracked(this.focused), steps));
  }

  protected select(place: ResultPlace): void {
    this.wanted.set(place);
    this.showsDetails.set(true);
  }

  /** Enter calls a number and opens a room; who was found can be called by the next Enter. */
  protected choose(row?: Row): void {
    const focused = untracked(this.focused);
    if (focused?.id === headerId) this.activateCategoryFilter(focused.type!);
    else if (isSamePlace(focused, dialoutPlace) && untracked(this.isPlain)) this.call();
    else if (isSamePlace(focused, faxPlace)) this.triggerShowSendFaxApp();
    else if (row?.room) this.leave(this.timelines?.openForRoom(row.room.jid));
    else if (row?.entry) this.leave(this.navigation.openEntry(row.entry));
    else if (row?.topic) this.leave(openTopic(this.layout, row.topic));
    else if (row) {
      this.used.set(row.place);
      this.showsDetails.set(true);
      // Drawn only now in a small window.
      setTimeout(() => this.card()?.focus());
    }
  }

  private call(): void {
    this.calls.call(untracked(this.term), { started: () => this.leave() });
  }

  private triggerShowSendFaxApp(): void {
    this.openFax?.(untracked(this.term));
    this.leave();
  }

  protected searchEverything(): void {
    this.app.appSettings.update(({ searchTerm }) => new SearchRequest(undefined, searchTerm));
  }

  /** People or companies only, or both again. */
  protected setContactFilterMode(textFilter: ContactListType): void {
    this.app.appSettings.update(
      ({ searchTerm }) => new SearchRequest(['Contact'], searchTerm, [{ textFilter }]),
    );
  }

  protected addToContact(): void {
    this.adding.open(untracked(this.term));
  }

  protected openContactList(): void {
    const term = untracked(this.term);
    const listType = untracked(this.contactFilter);
    const settings = {
      ...contactApp.createSettings!(),
      ...(listType !== 'Both' && { filter: { listType } }),
    };
    void this.layout.openApp('Center', 'app.contact.list', contactApp, settings).then((list) => {
      list?.searchTerm.set(term);
      list?.focus();
    });
    this.leave();
  }

  protected openTimeline({ target }: Row): void {
    if (target?.jid || target?.personId) this.leave(this.opening.openPerson(target as VcardPhoneNumber));
  }

  /** All results of one kind, or of all kinds again. */
  protected activateCategoryFilter(type: SearchObjectType): void {
    this.app.appSettings.update(({ objectTypes, searchTerm }) =>
      objectTypes?.includes(type)
        ? new SearchRequest(undefined, searchTerm)
        : new SearchRequest([type], searchTerm),
    );
  }

  protected leave(opened?: Promise<unknown>): void {
    if (opened) this.keyboard?.waitFor(opened);
    this.app.appSettings.set(SearchRequest.empty);
    this.app.close();
  }
}
