import { Component, computed, ElementRef, inject, input, model, output, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { DialTargetDisplayHelper } from '#features/calls/shared/dial-target';
import { PresenceService } from '#features/people/contract/presence';
import { type ContactNumber, findContactNumbers } from '#features/people/shared/contact-numbers';
import { dialoutNumberOf, dialoutNumberOfRoute } from '#features/people/shared/dialout-number';
import { injectOutsideCompany } from '#features/people/shared/outside-company';
import { PersonRowComponent } from '#features/people/shared/person-row.component';
import { afterPause, searchAsTyped } from '#features/people/shared/search-as-typed';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { ScreenReaderAnnouncerService } from '#ui/frame/contract/screen-reader-announcer';
import { latestOf } from '#ui/frame/contract/signals';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import { QuickDialComponent } from '../quick-dial/quick-dial.component';
import { fieldIn } from './focus-field';

const mostResults = 8;

/** Finds whom to call by name, among the quick dial keys, or takes any number; its content stands below the field. */
@Component({
  selector: 'find-number',
  imports: [
    KeyListDirective,
    KeyListItemDirective,
    PersonRowComponent,
    QuickDialComponent,
    GenericSearchComponent,
    TranslatePipe,
  ],
  host: { class: 'stack' },
  template: `
    <generic-search
      [searchText]="term()"
      [placeholderText]="'app.redirect.search' | translate"
      [loading]="searching()"
      [results]="isNumber() ? undefined : list"
      (searchChanged)="term.set($event)"
      (keydown.arrowdown)="$event.preventDefault(); list.first?.focus()"
    />
    @if (chosenName(); as name) { <p class="line"><i class="icon icon-person" aria-hidden="true"></i><b class="cut">{{ name }}</b></p> }
    <ng-content />
    <div class="results" ui-key-list #list="ui-key-list">
      @if (!term().trim()) {
        <quick-dial
          inCallForward
          withTools
          [forwards]="forwards()"
          (onQuickDialClick)="term.set($event)"
          (onForward)="chosen.emit($event)"
        />
      } @else {
        @for (found of persons(); track found.person.jid ?? found.person.personId) {
          @if (found.number; as number) {
            <person-row [person]="found.person" (open)="take(number, found.person.displayName)" (openTwice)="chosen.emit(number)">
              <span class="num muted">{{ number }}</span>
            </person-row>
          }
        }
        @for (found of others(); track $index) {
          <button class="menu-item" type="button" ui-key-item (click)="take(found.number, found.name)">
            <i [class]="'icon ' + found.icon" aria-hidden="true"></i>
            <span class="names">
              <span class="cut">{{ found.name }}</span>
              @if (found.company; as company) { <small class="cut muted">{{ company }}</small> }
            </span>
            <span class="end num muted">{{ found.number }}</span>
          </button>
        }
        @if (!isNumber() && !persons().length && !others().length && !searching()) {
          <p class="muted">{{ (contacts.isRefused() ? 'generic.error.errorResponse' : 'generic.noResults') | translate }}</p>
        }
      }
    </div>
  `,
  styles:
    '.names { display: grid; min-width: 0; } .results { max-height: 16rem; overflow-y: auto; margin-inline: calc(-1 * var(--space-2)); } .results > p { padding-inline: var(--space-2); }',
})
export class FindNumberComponent {
  readonly term = model('');
  /** There is nothing to choose besides the number. */
  readonly forwards = input(false);
  /** Without a further question. */
  readonly chosen = output<string>();

  /** What can be dialled as it stands; with letters, as in "0800 FLOWERS", only if it is nobody's name. */
  readonly isNumber = computed(() => {
    const term = this.term();
    const isWhole = PhonenumberHelper.isPlainNumber(term);
    if (isWhole || !PhonenumberHelper.isValidPhoneNumber(term)) return isWhole;
    return !!this.chosenName() || !(this.searching() || this.persons().length || this.others().length);
  });
  private readonly presences = inject(PresenceService);
  private readonly displays = inject(EntityDisplayService);
  private readonly words = computed(() => this.term().trim());
  private readonly searched = afterPause(this.words);
  private readonly found = latestOf(() => {
    const searchTerm = this.searched();
    const search = { searchTerm, withPhoneNumberOnly: true, maxResults: mostResults };
    return searchTerm ? this.presences.observePresenceList(0, search) : undefined;
  });
  protected readonly persons = computed(() =>
    (this.found()?.presences ?? []).map((person) => ({ person, number: dialoutNumberOf(person) })),
  );
  private readonly api = inject(ApiClientService);
  private readonly login = inject(LoginService);
  private readonly companyOf = injectOutsideCompany();
  protected readonly contacts = searchAsTyped(
    () => this.words() || undefined,
    (words) => {
      const own = this.login.user.value?.userPersonId;
      return findContactNumbers(this.api, this.companyOf, words, mostResults, own);
    },
  );
  /** Lines, and the numbers of people from the address books that do not stand above. */
  protected readonly others = computed(() => {
    const lines = (this.found()?.routePresences ?? []).flatMap((line): ContactNumber | [] => {
      const number = dialoutNumberOfRoute(line);
      return number
        ? {
            name: line.displayName,
            number,
            icon: DialTargetDisplayHelper.getRouteIconCss(this.displays, line.routeId),
          }
        : [];
    });
    const known = new Set([...this.persons(), ...lines].map(({ number }) => number));
    return [...lines, ...this.contacts.items().filter(({ number }) => !known.has(number))];
  });
  /** Enter waits for the end of it. A name is not dialled then: its number takes its place, and is dialled by the next key. */
  protected readonly searching = computed(
    () =>
      this.searched() !== this.words() ||
      (!this.others().length && !this.persons().some(({ number }) => number) && this.contacts.isLoading()),
  );

  private readonly announcer = inject(ScreenReaderAnnouncerService);
  private readonly taken = signal({ number: '', name: '' });
  /** Of whom the number in the field is. */
  protected readonly chosenName = computed(() =>
    this.term() === this.taken().number ? this.taken().name : undefined,
  );
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected take(number: string, name: string): void {
    this.taken.set({ number, name });
    this.announcer.announceMessage(`${name}, ${number}`);
    this.term.set(number);
    // It may have been found late, for somebody who writes elsewhere by now.
    if (this.element.contains(document.activeElement)) fieldIn(this.element)?.focus();
  }

  /** The number itself, when nobody is known by it. */
  nameOf(number: string): string {
    const person = this.persons().find((one) => one.number === number)?.person.displayName;
    const other = this.others().find((one) => one.number === number)?.name;
    return (
      (this.taken().number === number && this.taken().name) ||
      person ||
      other ||
      PhonenumberHelper.readNumber(number)
    );
  }
}
