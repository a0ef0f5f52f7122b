import { Component, computed, inject, signal } from '@angular/core';
import { bindRequest } from '#features/settings/shared/binding';
import { SettingBoxDirective } from '#features/settings/shared/setting-box.directive';
import { RejectionReason } from '#foundation/contract/errors';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import type { GroupEditorSettings } from '../contract/apps';
import { groupNameOf, groupTexts } from '../contract/groups';
import { PresenceService } from '../contract/presence';
import { GroupNamePipe } from '../group-name';
import { deleteGroup, markAsFav, renameGroup } from './change-groups';
import { injectGroupActions } from './group-actions';
import type { PresenceEntry } from './presence-rows';

/** Makes a group of the presence list a favourite, names it anew or dissolves it. */
@Component({
  selector: 'presence-group-editor',
  imports: [GroupNamePipe, SettingBoxDirective, TranslatePipe],
  template: `
    <label class="setting">
      <span>{{ 'presence.favorite.description' | translate: (name | groupName) }}</span>
      <input class="switch" role="switch" [setting]="favourite" />
    </label>
    @if (groupDeleteAllowed) {
      <form class="line" [class.asking]="confirmRenameGroup()" (submit)="rename($event, field.value)">
        <input
          #field
          class="input grow"
          maxlength="128"
          [attr.aria-label]="'people.group.name' | translate"
          [value]="name"
          [readOnly]="confirmRenameGroup()"
          (input)="text.set(field.value)"
        />
        @if (confirmRenameGroup()) {
          @if (merges()) { <p class="caption" role="status">{{ 'people.group.merge' | translate: text().trim() }}</p> }
          <button class="btn btn-solid" type="submit" [disabled]="request.running()">{{ 'generic.confirmRename' | translate }}</button>
          <button class="btn" type="button" (click)="confirmRenameGroup.set(false)">{{ 'generic.abort' | translate }}</button>
        } @else {
          <button class="btn" type="submit" [disabled]="!isGroupNameAllowed() || request.running()">{{ 'generic.rename' | translate }}</button>
        }
      </form>
      <button class="btn btn-quiet tone-danger" type="button" [disabled]="request.running()" (click)="remove()">
        <i class="icon icon-delete" aria-hidden="true"></i>{{ 'people.group.delete' | translate }}
      </button>
    }
  `,
  styles: `
    :host { display: grid; align-content: start; gap: var(--space-2); padding: 0 var(--space-4) var(--space-3); justify-items: start; }
    form, label { width: 100%; }
    /* Whoever confirms a name has to read it. */
    .asking { flex-wrap: wrap; }
    .asking > .input { flex-basis: 100%; }
  `,
})
export class GroupEditorComponent {
  private readonly app = inject<AppRef<GroupEditorSettings>>(AppRef);
  private readonly presence = inject(PresenceService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly actions = injectGroupActions();

  protected readonly name = this.app.appSettings().name;
  private readonly ownText = groupTexts.get(this.name);
  protected readonly groupDeleteAllowed = !this.ownText;
  private readonly favourites = dataEventToSignal(this.presence.onFavorite);
  protected readonly favourite = bindRequest<boolean>(
    computed(() => !!this.favourites()?.includes(this.name)),
    (favourite) => markAsFav(this.presence, this.name, favourite),
    { errorKey: 'people.group.failed' },
  );
  protected readonly text = signal(this.name);
  protected readonly isGroupNameAllowed = computed(() => {
    const name = this.text().trim();
    return !!name && name !== this.name && !groupTexts.has(groupNameOf(name));
  });
  private readonly list = dataEventToSignal(this.presence.onPresenceContactList);
  /** Afterwards, nobody could tell who was in which. */
  protected readonly merges = computed(() =>
    this.list()?.groups.some(({ name }) => name === this.text().trim()),
  );
  protected readonly confirmRenameGroup = signal(false);
  protected readonly request = injectRequest();

  constructor() {
    const name = this.ownText ? this.texts.getTranslation(this.ownText) : this.name;
    this.app.setTitle('people.group', name, 'icon-persons');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 335 }],
      // Beside the list, so that the groups below stay in reach.
      preferPopupPlacement: ['RightBelow', 'RightAbove', 'BottomLeftAligned', 'TopLeftAligned'],
    });
  }

  protected async rename(event: Event, name: string): Promise<void> {
    event.preventDefault();
    if (!this.isGroupNameAllowed()) return;
    if (!this.confirmRenameGroup()) {
      this.confirmRenameGroup.set(true);
      return;
    }
    await this.run((members) => renameGroup(members, this.name, name.trim(), this.presence, this.actions));
  }

  protected async remove(): Promise<void> {
    const say = (key: string) => this.texts.getTranslation(key, [this.name]);
    const sure = await this.dialogs.ask({
      title: say('people.group.delete.question'),
      text: say('people.group.delete.consequence'),
      confirm: say('people.group.delete'),
      cancel: say('generic.abort'),
      tone: 'danger',
    });
    if (sure) await this.run((members) => deleteGroup(members, this.name, this.actions));
  }

  private run(change: (members: readonly PresenceEntry[]) => Promise<void>): Promise<boolean> {
    return this.request.run(async () => {
      const { presences, routePresences } = await this.presence.getPresenceList(60_000, {});
      const members = [...presences, ...routePresences].filter((entry) => entry.isInGroup(this.name));
      if (!members.length)
        throw RejectionReason.internal('Another device has renamed the group or dissolved it');
      await change(members);
      this.app.close();
    }, 'people.group.failed');
  }
}
