import { Component, computed, inject, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { getDeviceImageUrl } from '#features/admin-telephony/shared/phone-image';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { ownDeskPhones } from './desk-phones';

/** Smaller ones are only there because the server has no picture of the model. */
const leastPixels = 10;

/** The phones on the user's desks; a click shows how one is set up. */
@Component({
  selector: 'manage-own-autoconfig-devices',
  template: `
    @for (phone of phones(); track phone.id) {
      <button class="phone" type="button" [title]="phone.type" (click)="openDetails(phone.id)">
        @if (phone.picture && !failed().has(phone.picture)) {
          <img
            #picture
            [src]="phone.picture"
            [alt]="phone.type"
            (load)="check(picture)"
            (error)="hide(phone.picture)"
          />
        } @else {
          <i class="icon icon-deskphone muted" aria-hidden="true"></i>
        }
        <span class="cut">{{ phone.type }}</span>
        @if (phone.name) { <small class="caption cut muted">{{ phone.name }}</small> }
      </button>
    }
  `,
  styles: `
    :host { display: flex; flex-wrap: wrap; gap: var(--space-3); padding-block: var(--space-3); }
    .phone {
      display: grid; justify-items: center; align-content: end; gap: var(--space-1);
      width: 9rem; min-height: 9rem; padding: var(--space-3);
      border: 1px solid var(--border); border-radius: var(--radius-m);
    }
    .phone:hover { background: var(--surface-sunken); }
    .phone > * { max-width: 100%; }
    img { max-height: 5rem; }
    .icon { --icon: 4rem; }
  `,
})
export class OwnAutoconfigDevicesComponent {
  private readonly api = inject(ApiClientService);
  private readonly layout = inject(LayoutManager);
  private readonly registry = inject(TypeRegistryService);
  private readonly rows = ownDeskPhones();
  protected readonly failed = signal<ReadonlySet<string>>(new Set());
  protected readonly phones = computed(() =>
    (this.rows() ?? []).map((row) => ({
      id: row.autoconfigDevice?.id ?? 0,
      type: row.autoconfigDevice?.deviceType ?? '',
      name: row.autoconfigDevice?.name,
      picture: getDeviceImageUrl(row, this.api.baseUrl),
    })),
  );

  protected check({ src, naturalWidth, naturalHeight }: HTMLImageElement): void {
    if (naturalWidth < leastPixels || naturalHeight < leastPixels) this.hide(src);
  }

  protected hide(picture: string): void {
    this.failed.update((known) => new Set([...known, picture]));
  }

  protected openDetails(id: number): void {
    const selection = { selectedIds: [id], selectMode: 'View' } as const;
    const details = id > 0 && this.registry.getEntity('AutoconfigDevice')?.details?.(selection);
    if (details) void this.layout.openApp('Popup', `autoconfigDevice${id}`, details.type, details.settings);
  }
}
