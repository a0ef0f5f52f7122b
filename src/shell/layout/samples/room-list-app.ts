import { Component, computed, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { cardApp, roomApp } from './apps';

const rooms = ['Projekt Nordlicht', 'Vertriebsinnendienst', 'Störungsannahme', 'Buchhaltung', 'Kantine'];

/** A list in a side bar that opens what is chosen in the center. */
@Component({
  selector: 'sample-room-list',
  template: `
    @for (room of rooms(); track room) {
      <div class="row" [attr.aria-current]="shown().includes('room-' + room)">
        <button class="row-main cut" type="button" (click)="open(room)">{{ room }}</button>
      </div>
    }
  `,
  styles: ':host { padding: 0 var(--space-2) }',
})
export class RoomListApp {
  private readonly app = inject(AppRef);
  protected readonly rooms = computed(() => {
    const wanted = this.app.searchTerm().toLowerCase();
    return rooms.filter((room) => room.toLowerCase().includes(wanted));
  });
  protected readonly shown = computed(() =>
    this.app.layoutManager.getCurrentCenterAppRefs().map(({ appId }) => appId),
  );

  constructor() {
    this.app.setTitle('Räume');
    this.app.setTitleFunctions({ supportsSearch: true, supportsMinimize: true });
    this.app.setMenuInfo(cardApp, { text: 'Hier stünde ein Filter' }, { icon: 'Filter' });
    this.app.setLayoutingPreferences({ sizes: [{ width: 280, height: 200 }], stretchable: true });
  }

  protected async open(name: string): Promise<void> {
    const room = await this.app.layoutManager.openApp('Center', `room-${name}`, roomApp, { name });
    room?.backToTarget.set(this.app);
  }
}
