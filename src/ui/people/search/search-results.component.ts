import { Component, computed, ElementRef, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { isValidPhoneNumber } from '../../../foundation/contract/phone-numbers';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { AppRef, LayoutManager } from '../../shell/contract/layout';
import { NavigationService } from '../../shell/contract/navigation';
import { TimelineOpenService } from '../../timeline/contract/open';
import { AvatarComponent } from '../../widgets/avatar';
import { TranslatePipe } from '../../widgets/translate';
import type { VcardPhoneNumber } from '../contract/dial-card';
import {
  GlobalSearchService,
  type SearchObjectType,
  SearchRequest,
  type SearchResultCategory,
} from '../contract/search';
import { DialCardViewComponent } from '../dial-card/dial-card-view.component';
import { OpenPersonService } from '../shared/open-person';
import { PersonAvatarComponent } from '../shared/person-avatar.component';
import { describeResult, type ResultView } from './describe-result';
import {
  dialoutPlace,
  firstPlace,
  headerId,
  isSamePlace,
  movePlace,
  placesIn,
  type ResultPlace,
} from './result-ring';

interface Row extends ResultView {
  readonly place: ResultPlace;
}

/** What was found, by kind, and beside it everything about the result that is chosen. The field keeps the keyboard. */
@Component({
  selector: 'global-search-results',
  imports: [AvatarComponent, DialCardViewComponent, PersonAvatarComponent, TranslatePipe],
  host: { '[class.small]': 'small()' },
  templateUrl: './search-results.component.html',
  styleUrl: './search-results.component.css',
})
export class GlobalSearchResultsComponent {
  protected readonly app = inject<AppRef<SearchRequest>>(AppRef);
  private readonly search = inject(GlobalSearchService);
  private readonly layout = inject(LayoutManager);
  private readonly navigation = inject(NavigationService);
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly opening = inject(OpenPersonService);
  private readonly calls = inject(CallInitiationHelper);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly card = viewChild<string, ElementRef<HTMLElement>>('card', { read: ElementRef });

  protected readonly small = computed(() => this.app.inlineApp || this.layout.smallLayout());
  protected readonly term = computed(() => this.app.appSettings().searchTerm.trim());
  protected readonly isNumber = computed(() => isValidPhoneNumber(this.term()));
  protected readonly headerId = headerId;
  protected readonly dialoutPlace = dialoutPlace;

  private readonly found = signal<readonly SearchResultCategory[]>([]);
  protected readonly categories = computed(() =>
    this.found()
      .filter(({ result, failed }) => result.length > 0 || failed)
      .map((category) => ({
        ...category,
        rows: category.result.map(
          (item): Row => ({
            ...describeResult(category.typeName, item),
            place: { type: category.typeName, id: category.id(item) ?? '' },
          }),
        ),
      })),
  );
  protected readonly loading = computed(() => this.found().some(({ loading }) => loading));
  private readonly places = computed(() => placesIn(this.categories(), this.isNumber()));

  /** Where the arrow keys are; it stays with its result while others come and go. */
  private readonly wanted = signal<ResultPlace | undefined>(undefined);
  protected readonly focused = computed(() => {
    const wanted = this.wanted();
    const places = this.places();
    return places.find((place) => isSamePlace(place, wanted)) ?? firstPlace(places);
  });
  protected readonly selected = computed(
    (): Row | undefined => {
      const focused = this.focused();
      if (isSamePlace(focused, dialoutPlace)) {
        const target = { phoneNumber: this.term(), options: { noOneClickDial: true } };
        return { name: this.term(), place: dialoutPlace, target };
      }
      return this.categories()
        .flatMap(({ rows }) => rows)
        .find(({ place }) => isSamePlace(place, focused));
    },
    { equal: (a, b) => isSamePlace(a?.place, b?.place) && a?.name === b?.name },
  );
  /** Seen from a small window, the results or one of them fill it. */
  protected readonly showsDetails = signal(false);

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [561, 434, 300, 240].map((height) => ({ width: 800, height })),
      preferPopupPlacement: ['Bottom', 'BottomLeftAligned', 'BottomRightAligned'],
      preventAppFocus: true,
      disableScroll: true,
    });
    effect((onCleanup) => {
      const request = this.app.appSettings();
      const running = untracked(() => this.search.search(request, 10, 5, (found) => this.found.set(found)));
      onCleanup(() => running.cancel());
    });
    effect((onCleanup) => {
      const removers = [
        this.search.onMoveResultItemFocus.on((steps) => this.move(steps)),
        this.search.onSelectOpenResultItem.on(() => this.choose(untracked(this.selected))),
      ];
      onCleanup(() => {
        for (const remove of removers) remove();
      });
    });
    effect(() => {
      this.focused();
      this.host.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
    });
  }

  protected isFocused(place: ResultPlace): boolean {
    return isSamePlace(this.focused(), place);
  }

  protected headerPlace = (type: SearchObjectType): ResultPlace => ({ type, id: headerId });

  private move(steps: number): void {
    this.wanted.set(movePlace(untracked(this.places), untracked(this.focused), steps));
  }

  protected select(place: ResultPlace): void {
    this.wanted.set(place);
    this.showsDetails.set(true);
  }

  /** Enter calls a number and opens a room; who was found can be called by the next Enter. */
  protected choose(row: Row | undefined): void {
    const focused = untracked(this.focused);
    if (focused?.id === headerId) this.filter(focused.type!);
    else if (isSamePlace(focused, dialoutPlace)) this.call();
    else if (row?.room) this.leave(this.timelines?.openForRoom(row.room.jid));
    else if (row?.entry) this.leave(this.navigation.openEntry(row.entry));
    else if (row) {
      this.showsDetails.set(true);
      // Drawn only now in a small window.
      setTimeout(() => this.card()?.nativeElement.querySelector<HTMLElement>('.btn-solid')?.focus());
    }
  }

  protected call(): void {
    this.calls.call(untracked(this.term), { started: () => this.leave() });
  }

  protected openTimeline({ target }: Row): void {
    if (target?.jid || target?.personId) this.leave(this.opening.openPerson(target as VcardPhoneNumber));
  }

  /** All results of one kind, or of all kinds again. */
  protected filter(type: SearchObjectType): void {
    this.app.appSettings.update(({ objectTypes, searchTerm }) =>
      objectTypes?.includes(type)
        ? new SearchRequest(undefined, searchTerm)
        : new SearchRequest([type], searchTerm),
    );
  }

  protected leave(opened?: Promise<unknown>): void {
    void opened;
    this.app.appSettings.set(SearchRequest.empty);
    this.app.close();
  }
}
