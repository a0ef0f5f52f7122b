import { Component, computed, inject, input, model, output } from '@angular/core';
import { getRouteIconCss } from '../../calls/shared/dial-target';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { PresenceService } from '../../people/contract/presence';
import { dialoutNumberOf, dialoutNumberOfRoute } from '../../people/shared/dialout-number';
import { latestOf } from '../../people/shared/latest-of';
import { PersonRowComponent } from '../../people/shared/person-row.component';
import { KeyListDirective } from '../../widgets/key-list';
import { SearchComponent } from '../../widgets/search';
import { TranslatePipe } from '../../widgets/translate';
import { QuickDialListComponent } from '../quick-dial/quick-dial-list.component';

const mostResults = 8;

/** What can be dialled as it stands. */
export const isDiallable = (text: string) => /^[+*#\d][-\d\s()/*#]*$/.test(text.trim());

/** Finds whom to call by name, among the quick dial keys, or takes any number; its content stands below the field. */
@Component({
  selector: 'find-number',
  imports: [KeyListDirective, PersonRowComponent, QuickDialListComponent, SearchComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <ui-search
      [text]="term()"
      [placeholder]="'app.redirect.search' | translate"
      (searchChanged)="term.set($event)"
      (keydown.enter)="takeFirst($event)"
    />
    <ng-content />
    <div class="results" ui-key-list>
      @if (!term().trim()) {
        <quick-dial-list
          inCallForward
          [forwards]="forwards()"
          (picked)="term.set($event)"
          (forwarded)="chosen.emit($event)"
        />
      } @else {
        @for (found of persons(); track found.person.jid ?? found.person.personId) {
          @if (found.number; as number) {
            <person-row [person]="found.person" (open)="term.set(number)" (openTwice)="chosen.emit(number)">
              <span class="num muted">{{ number }}</span>
            </person-row>
          }
        }
        @for (found of lines(); track found.line.routeId) {
          @if (found.number; as number) {
            <button class="menu-item" type="button" (click)="term.set(number)">
              <i [class]="'icon ' + found.icon" aria-hidden="true"></i><span class="cut">{{ found.line.displayName }}</span>
              <span class="end num muted">{{ number }}</span>
            </button>
          }
        }
        @if (!isNumber() && !persons().length && !lines().length) {
          <p class="muted">{{ 'generic.noResults' | translate }}</p>
        }
      }
    </div>
  `,
  styles: '.results { max-height: 16rem; overflow-y: auto; margin-inline: calc(-1 * var(--space-2)); }',
})
export class FindNumberComponent {
  readonly term = model('');
  /** There is nothing to choose besides the number. */
  readonly forwards = input(false);
  /** Without a further question. */
  readonly chosen = output<string>();

  protected readonly isNumber = computed(() => isDiallable(this.term()));
  private readonly presences = inject(PresenceService);
  private readonly displays = inject(EntityDisplayService);
  private readonly found = latestOf(() => {
    const searchTerm = this.term().trim();
    const search = { searchTerm, withPhoneNumberOnly: true, maxResults: mostResults };
    return searchTerm ? this.presences.observePresenceList(0, search) : undefined;
  });
  protected readonly persons = computed(() =>
    (this.found()?.presences ?? []).map((person) => ({ person, number: dialoutNumberOf(person) })),
  );
  protected readonly lines = computed(() =>
    (this.found()?.routePresences ?? []).map((line) => ({
      line,
      number: dialoutNumberOfRoute(line),
      icon: getRouteIconCss(this.displays, line.routeId),
    })),
  );

  /** A name is not dialled: the first hit's number takes its place, and is dialled by the next key. */
  protected takeFirst(event: Event): void {
    const first = [...this.persons(), ...this.lines()].find(({ number }) => number);
    if (this.isNumber() || !first?.number) return;
    event.preventDefault();
    this.term.set(first.number);
  }
}
