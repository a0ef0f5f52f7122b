import { Component, computed, inject, resource, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { TranslatePipe } from '#ui/widgets/translate';
import { groupNameOf } from '../contract/groups';
import { PresenceService } from '../contract/presence';
import { addToGroup } from './change-groups';
import { injectGroupActions } from './group-actions';
import { getDisplayName, type PresenceEntry } from './presence-rows';

/** Makes a group of the presence list. It lasts for as long as somebody is in it, so its first members are chosen here. */
@Component({
  selector: 'presence-new-group',
  imports: [TranslatePipe],
  template: `
    <form class="stack" (submit)="create($event)">
      <label class="field">
        <span class="label">{{ 'people.group.name' | translate }}</span>
        <input #field class="input" maxlength="128" (input)="name.set(groupNameOf(field.value.trim()))" />
      </label>
      <fieldset class="stack">
        <legend class="label">{{ 'people.group.members' | translate }}</legend>
        @for (entry of entries.value(); track entry) {
          <label class="line">
            <input type="checkbox" class="check" #box (change)="choose(entry, box.checked)" />
            <span class="cut">{{ nameOf(entry) }}</span>
          </label>
        }
      </fieldset>
      <button class="btn btn-solid" type="submit" [disabled]="!ready() || busy()">
        {{ 'people.group.create' | translate }}
      </button>
    </form>
  `,
  styles: `
    :host { display: block; padding: 0 var(--space-4) var(--space-4); }
    fieldset { max-height: 18rem; margin: 0; padding: 0; border: 0; overflow: auto; }
    .btn { justify-self: start; }
  `,
})
export class NewGroupComponent {
  private readonly app = inject(AppRef);
  private readonly presence = inject(PresenceService);
  private readonly notifications = inject(NotificationService);
  private readonly actions = injectGroupActions();

  protected readonly nameOf = getDisplayName;
  protected readonly groupNameOf = groupNameOf;
  protected readonly entries = resource({
    loader: async (): Promise<readonly PresenceEntry[]> => {
      const { presences, routePresences } = await this.presence.getPresenceList(60_000, {});
      return [...presences, ...routePresences].sort((a, b) =>
        getDisplayName(a).localeCompare(getDisplayName(b)),
      );
    },
  });
  protected readonly name = signal('');
  private readonly members = signal<readonly PresenceEntry[]>([]);
  protected readonly ready = computed(() => !!this.name() && this.members().length > 0);
  protected readonly busy = signal(false);

  constructor() {
    this.app.setTitle('people.group.new', undefined, 'icon-persons');
    this.app.setLayoutingPreferences({ sizes: [{ width: 335 }] });
  }

  protected choose(entry: PresenceEntry, chosen: boolean): void {
    this.members.update((members) =>
      chosen ? [...members, entry] : members.filter((other) => other !== entry),
    );
  }

  protected async create(event: Event): Promise<void> {
    event.preventDefault();
    if (!this.ready() || this.busy()) return;
    this.busy.set(true);
    try {
      await addToGroup(this.members(), this.name(), this.actions);
      this.app.close();
    } catch (error) {
      this.notifications.publishError(error, { key: 'people.group.failed' });
    }
    this.busy.set(false);
  }
}
