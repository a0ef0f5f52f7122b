import { Component, computed, inject } from '@angular/core';
import type { Location } from '#api/messages/organisation';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TranslatePipe } from '#ui/widgets/translate';
import { MapsAddressService } from './maps-address';

/** Leads from a location to the map. */
@Component({
  selector: 'map-link',
  imports: [TranslatePipe],
  template: `
    @if (link(); as link) {
      <a class="link line" target="_blank" rel="noopener noreferrer" [href]="link">
        <i class="icon icon-location" aria-hidden="true"></i>{{ 'location.showOnMap' | translate }}
      </a>
    }
  `,
})
export class MapLinkComponent {
  private readonly maps = inject(MapsAddressService);
  private readonly form = inject(FormStateDirective).state;
  protected readonly link = computed(() => {
    const { locationAddress } = this.form().current() as Location;
    return this.maps.getCombinedAddress(locationAddress)
      ? this.maps.getMapsAddress(locationAddress)
      : undefined;
  });
}
