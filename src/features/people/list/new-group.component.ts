import { Component, computed, inject, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import { groupNameOf } from '../contract/groups';
import { PresenceService } from '../contract/presence';
import { AvatarComponent } from '../shared/avatar.component';
import { afterPause } from '../shared/search-as-typed';
import { addToGroup } from './change-groups';
import { injectGroupActions } from './group-actions';
import { getDisplayName, type PresenceEntry } from './presence-rows';

/** In a company of thousands, people search for names. */
const mostShown = 30;

const keyOf = (entry: PresenceEntry) => ('routeId' in entry ? entry.routeId : entry.jid);

/** Makes a group of the presence list. It lasts for as long as somebody is in it, so its first members are chosen here. */
@Component({
  selector: 'presence-new-group',
  imports: [
    AvatarComponent,
    AvatarPictureComponent,
    GenericSearchComponent,
    KeyListDirective,
    KeyListItemDirective,
    TranslatePipe,
  ],
  template: `
    <label class="field">
      <span class="label">{{ 'people.group.name' | translate }}</span>
      <input
        #field
        class="input"
        maxlength="128"
        [readOnly]="request.running()"
        (input)="name.set(groupNameOf(field.value.trim()))"
        (keydown.enter)="create()"
      />
    </label>
    <generic-search
      [searchText]="term()"
      [placeholderText]="'people.group.members' | translate"
      [loading]="searched() !== words()"
      [results]="results"
      (searchChanged)="term.set($event)"
    />
    <div class="found" ui-key-list #results="ui-key-list">
      @for (entry of offered(); track keyOf(entry)) {
        <div class="row" [attr.aria-current]="isChosen(entry) || null">
          @if ('jid' in entry) {
            <avatar [jid]="entry.jid" [name]="nameOf(entry)" />
          } @else {
            <ui-avatar icon="route" />
          }
          <button
            class="row-main"
            type="button"
            ui-key-item
            [attr.aria-pressed]="isChosen(entry)"
            (click)="toggle(entry)"
          >
            <span class="row-name">{{ nameOf(entry) }}</span>
          </button>
          @if (isChosen(entry)) {
            <span class="row-end"><i class="icon icon-check" aria-hidden="true"></i></span>
          }
        </div>
      } @empty {
        <p class="muted" role="status">{{ 'generic.noResults' | translate }}</p>
      }
    </div>
    <button
      class="btn btn-solid"
      type="button"
      [disabled]="!ready()"
      [attr.aria-busy]="request.running()"
      (click)="create()"
    >
      {{ 'people.group.create' | translate }}
    </button>
  `,
  styles: `
    :host { display: grid; gap: var(--space-3); padding: 0 var(--space-4) var(--space-4); }
    .found { max-height: 18rem; overflow: auto; }
    .btn-solid { justify-self: start; }
  `,
})
export class NewGroupComponent {
  private readonly app = inject(AppRef);
  private readonly presence = inject(PresenceService);
  private readonly actions = injectGroupActions();

  protected readonly keyOf = keyOf;
  protected readonly nameOf = getDisplayName;
  protected readonly groupNameOf = groupNameOf;
  protected readonly name = signal('');
  protected readonly term = signal('');
  private readonly members = signal<readonly PresenceEntry[]>([]);
  protected readonly words = computed(() => this.term().trim());
  protected readonly searched = afterPause(this.words);
  private readonly found = latestOf(() =>
    this.presence.observePresenceList(0, { searchTerm: this.searched(), maxResults: mostShown }),
  );
  /** Whoever was chosen stays in sight while the user looks for the next one. */
  protected readonly offered = computed(() => {
    const { presences = [], routePresences = [] } = this.found() ?? {};
    // Whoever only asks to become a contact is in no group yet.
    const contacts = presences.filter(({ contact }) => contact?.visible);
    const found: readonly PresenceEntry[] = [...contacts, ...routePresences];
    const keys = new Set(found.map(keyOf));
    const others = this.members().filter((member) => !keys.has(keyOf(member)));
    // Enter takes the first one that was found.
    return this.searched() ? [...found, ...others] : [...others, ...found];
  });
  protected readonly ready = computed(() => !!this.name() && this.members().length > 0);
  protected readonly request = injectRequest();

  constructor() {
    this.app.setTitle('people.group.new', undefined, 'icon-persons');
    this.app.setLayoutingPreferences({ sizes: [{ width: 335 }] });
  }

  protected isChosen(entry: PresenceEntry): boolean {
    return this.members().some((member) => keyOf(member) === keyOf(entry));
  }

  protected toggle(entry: PresenceEntry): void {
    const others = this.members().filter((member) => keyOf(member) !== keyOf(entry));
    this.members.set(this.isChosen(entry) ? others : [...others, entry]);
    // For the next name.
    this.term.set('');
  }

  protected async create(): Promise<void> {
    if (!this.ready()) return;
    const add = () => addToGroup(this.members(), this.name(), this.actions);
    if (await this.request.run(add, 'people.group.failed')) this.app.close();
  }
}
