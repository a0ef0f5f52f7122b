import { Component, computed, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChooseNamesComponent, type Named } from '../choose-names.component';
import { groupNameOf } from '../contract/groups';
import { type PresenceList, PresenceService } from '../contract/presence';
import { detailOf } from '../shared/find-people';
import { afterPause } from '../shared/search-as-typed';
import { addToGroup } from './change-groups';
import { injectGroupActions } from './group-actions';
import { getDisplayName, type PresenceEntry } from './presence-rows';

/** In a company of thousands, people search for names. */
const mostShown = 30;

interface Member extends Named {
  readonly entry: PresenceEntry;
}

const membersIn = ({ presences, routePresences }: PresenceList): readonly Member[] =>
  // Whoever only asks to become a contact is in no group yet.
  [...presences.filter(({ contact }) => contact?.visible), ...routePresences].map((entry) => {
    const name = getDisplayName(entry);
    return 'routeId' in entry
      ? { key: entry.routeId, name, detail: entry.internalNumber, entry }
      : { key: entry.jid ?? '', jid: entry.jid, name, detail: detailOf(entry), entry };
  });

/** Makes a group of the presence list. It lasts for as long as somebody is in it, so its first members are chosen here. */
@Component({
  selector: 'presence-new-group',
  imports: [ChooseNamesComponent, TranslatePipe],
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
    <choose-names
      [label]="'people.group.members' | translate"
      [found]="found()"
      [(chosen)]="members"
      (searched)="words.set($event)"
    />
    <button
      class="btn btn-solid"
      type="button"
      [disabled]="!ready()"
      [attr.aria-busy]="request.running() || pending.isAwaited()"
      (click)="create()"
    >
      {{ 'people.group.create' | translate }}
    </button>
  `,
  styles: `
    :host { display: grid; align-content: start; gap: var(--space-3); padding: 0 var(--space-4) var(--space-4); }
    .btn-solid { justify-self: start; }
  `,
})
export class NewGroupComponent {
  private readonly app = inject(AppRef);
  private readonly presence = inject(PresenceService);
  private readonly actions = injectGroupActions();

  protected readonly groupNameOf = groupNameOf;
  protected readonly name = signal('');
  protected readonly words = signal('');
  protected readonly members = signal<readonly Member[]>([]);
  private readonly searched = afterPause(this.words);
  protected readonly found = latestOf(() => {
    const searchTerm = this.searched();
    return this.presence
      .observePresenceList(0, { searchTerm, maxResults: mostShown })
      .pipe(map((list) => ({ words: searchTerm, names: membersIn(list) })));
  });
  protected readonly pending = inject(PendingInput);
  protected readonly ready = computed(
    () => !!this.name() && (this.members().length > 0 || this.pending.isUnfinished()),
  );
  protected readonly request = injectRequest();

  constructor() {
    this.app.setTitle('people.group.new', undefined, 'icon-persons');
    this.app.setLayoutingPreferences({ sizes: [{ width: 335 }] });
  }

  protected async create(): Promise<void> {
    if (!this.ready() || !(await this.pending.settled())) return;
    const members = this.members().map(({ entry }) => entry);
    const add = () => addToGroup(members, this.name(), this.actions);
    if (await this.request.run(add, 'people.group.failed')) this.app.close();
  }
}
