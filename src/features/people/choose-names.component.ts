import { Component, computed, effect, input, model, output, viewChild } from '@angular/core';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import { onlyFitting, TypedName } from '#ui/widgets/typed-name';
import { AvatarComponent } from './shared/avatar.component';

/** Somebody, or a line, to be chosen by name. */
export interface Named {
  readonly key: string | number;
  readonly name: string;
  readonly detail?: string;
  /** Lines have none. */
  readonly jid?: string;
  /** Is found, but belongs to it already. */
  readonly isTaken?: boolean;
}

/** Found by these words. */
export interface FoundNames<T extends Named> {
  readonly words: string;
  readonly names: readonly T[];
}

/** Several people, chosen one after the other by their names. */
@Component({
  selector: 'choose-names',
  imports: [
    AvatarComponent,
    AvatarPictureComponent,
    GenericSearchComponent,
    KeyListDirective,
    KeyListItemDirective,
    TranslatePipe,
  ],
  template: `
    <generic-search
      [searchText]="typed.text() ?? ''"
      [placeholderText]="label()"
      [loading]="!isAnswered(typed.searched())"
      [invalid]="typed.isUnclear()"
      (searchChanged)="typed.type($event)"
      (keydown.enter)="enter()"
      (keydown.escape)="giveUp($event)"
      (keydown.arrowdown)="$event.preventDefault(); results.first?.focus()"
    />
    <div class="found">
      @if (findsNothing()) {
        <p class="muted" role="status">{{ 'list.nothingFound' | translate: typed.text() }}</p>
      }
      <div ui-key-list #results="ui-key-list">
        @for (one of offered(); track one.key) {
          <div class="row" [attr.aria-current]="isChosen(one) || null">
            @if (one.jid) {
              <avatar [jid]="one.jid" [name]="one.name" />
            } @else {
              <ui-avatar icon="route" />
            }
            <button
              class="row-main"
              type="button"
              ui-key-item
              [disabled]="one.isTaken"
              [attr.aria-pressed]="isChosen(one)"
              (click)="toggle(one)"
            >
              <span class="row-name">{{ one.name }}</span>
              @if (one.detail) {
                <small>{{ one.detail }}</small>
              }
            </button>
            @if (isChosen(one)) {
              <span class="row-end"><i class="icon icon-check" aria-hidden="true"></i></span>
            }
          </div>
        }
      </div>
    </div>
  `,
  styles: `
    :host { display: grid; gap: var(--space-3); }
    /* However many are found: the button below stays under the pointer. */
    .found { height: 18rem; overflow: auto; }
  `,
})
export class ChooseNamesComponent<T extends Named> {
  readonly label = input.required<string>();
  /** What there is for the words that were `searched` last; nothing until it is known. */
  readonly found = input.required<FoundNames<T> | undefined>();
  readonly chosen = model<readonly T[]>([]);
  readonly searched = output<string>();

  private readonly search = viewChild.required(GenericSearchComponent);
  protected readonly typed: TypedName = new TypedName({
    isAnswered: (name) => this.isAnswered(name),
    find: (byEnter) => {
      const free = this.names().filter(({ isTaken }) => !isTaken);
      const texts = ({ name, detail = '', jid = '' }: T) => [name, detail, jid];
      const one = byEnter ? free[0] : onlyFitting(free, this.typed.searched(), texts);
      return one && (() => this.add(one));
    },
    hurry: () => this.typed.goOn(),
    askAgain: () => this.search().focus(),
  });
  private readonly names = computed(() => this.found()?.names ?? []);
  /** Whoever was chosen stays in sight while the user looks for the next one. */
  protected readonly offered = computed(() => {
    const found = this.names();
    const others = this.chosen().filter(({ key }) => !found.some((one) => one.key === key));
    // Enter takes the first one that was found.
    return this.found()?.words
      ? [...found, ...others]
      : [...others, ...found.filter(({ isTaken }) => !isTaken)];
  });
  protected readonly findsNothing = computed(() => {
    const name = this.typed.searched();
    return !!name.trim() && this.isAnswered(name) && !this.names().length;
  });

  constructor() {
    effect(() => this.searched.emit(this.typed.searched().trim()));
  }

  protected isAnswered(name: string): boolean {
    return this.found()?.words === name.trim();
  }

  protected isChosen({ key }: T): boolean {
    return this.chosen().some((one) => one.key === key);
  }

  protected enter(): void {
    this.typed.goOn(true);
    // The next letters take the place of these.
    if (this.typed.isAsking()) this.search().focus();
  }

  /** Only the name, so that the popup around it closes the next time. */
  protected giveUp(event: Event): void {
    if (!this.typed.text()) return;
    event.stopPropagation();
    this.typed.type('');
  }

  protected toggle(one: T): void {
    if (this.isChosen(one)) this.chosen.update((chosen) => chosen.filter(({ key }) => key !== one.key));
    else this.add(one);
    // For the next name.
    this.typed.type('');
  }

  private add(one: T): void {
    if (!this.isChosen(one)) this.chosen.update((chosen) => [...chosen, one]);
  }
}
