import { Component, computed, inject } from '@angular/core';
import { RoomService } from '../../chat/contract/rooms';
import type { StoredSettingInfo } from '../../settings/contract/settings-store';
import { bindStored } from '../../settings/shared/binding';
import { AppRef } from '../../shell/contract/layout';
import { RightsService } from '../../shell/contract/rights';
import { exampleFor, exampleRoom } from '../../tour/shared/examples';
import { KeyListDirective, KeyListItemDirective } from '../../widgets/key-list';
import { TranslatePipe } from '../../widgets/translate';
import { roomFormApp } from '../contract/apps';
import { latestOf } from '../shared/latest-of';
import { RoomRowComponent } from './room-row.component';

const collapsedSections: StoredSettingInfo<readonly string[]> = {
  key: 'rooms-app-collapsed',
  storeLocation: 'Local',
  defaultValue: [],
};

/** The chat rooms, by their groups. */
@Component({
  selector: 'rooms-app',
  imports: [KeyListDirective, KeyListItemDirective, RoomRowComponent, TranslatePipe],
  template: `
    <div ui-key-list>
      @for (group of groups(); track group.name) {
        <button type="button" ui-key-item class="group-head" [attr.aria-expanded]="group.open" (click)="toggle(group.name)">
          <i [class]="'icon icon-chevron-' + (group.open ? 'down' : 'right')" aria-hidden="true"></i>
          <span class="cut" [title]="group.name">{{ group.name || ('app.rooms.others' | translate) }}</span>
        </button>
        @if (group.open) {
          @for (room of group.rooms; track room.jid) {
            <room-row [room]="room" />
          }
        }
      }
    </div>
    @if (found() && !groups().length) {
      <p class="empty muted" role="status">
        {{ (app.searchTerm() ? 'generic.noResults' : 'people.rooms.none') | translate }}
      </p>
    }
  `,
  styles: ':host { display: block; padding: 0 var(--space-2) var(--space-2); }',
})
export class RoomsAppComponent {
  protected readonly app = inject(AppRef);
  private readonly rooms = inject(RoomService);
  private readonly collapsed = bindStored(collapsedSections);

  protected readonly found = latestOf(() => this.rooms.observePresenceList(0, this.app.searchTerm().trim()));
  protected readonly groups = computed(() => {
    const { groups = [], presences = [] } = this.found() ?? {};
    const collapsed = this.collapsed.value() ?? [];
    const ungrouped = presences.filter(({ chatRoomInfo }) => !chatRoomInfo.categories?.length);
    const named = groups.map(({ name }) => ({
      name,
      rooms: presences.filter(({ chatRoomInfo }) => chatRoomInfo.categories?.includes(name)),
    }));
    const example = this.example();
    return [
      ...(example ? [example] : []),
      ...named,
      ...(ungrouped.length ? [{ name: '', rooms: ungrouped }] : []),
    ].map((group) => ({
      ...group,
      open: !collapsed.includes(group.name),
    }));
  });

  private readonly example = exampleFor('general.rooms', (translate) => ({
    name: translate('tour.rooms.category'),
    rooms: [exampleRoom(translate)],
  }));

  constructor() {
    this.app.setTitle('app.rooms', undefined, 'icon-room');
    this.app.setLayoutingPreferences({ sizes: [{ width: 280, height: 78 }], stretchable: true });
    this.app.setLayoutingImportance(400);
    const mayCreate = inject(RightsService).hasRight('CreateChatRooms');
    this.app.setTitleFunctions({
      supportsSearch: true,
      supportsMinimize: true,
      create: mayCreate
        ? () => void this.app.openAssociatePopup(this.app.elementRef, 'new-room', roomFormApp)
        : undefined,
    });
  }

  protected toggle(name: string): void {
    const names = this.collapsed.value() ?? [];
    void this.collapsed.set(
      names.includes(name) ? names.filter((other) => other !== name) : [...names, name],
    );
  }
}
