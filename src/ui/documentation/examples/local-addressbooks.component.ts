import { Component, inject } from '@angular/core';
import { environment } from '../../../foundation/contract/client';
import { LayoutManager } from '../../shell/contract/layout';
import { TranslatePipe } from '../../widgets/translate';
import { ExampleComponent } from './example';

const intervals = ['None', 'Weekly', 'Daily', 'Hourly'];
const uses = ['useForSearch', 'useForReverseLookup', 'loadImages'];
const contacts = 63;

/** The address books of a computer that has one; behind it there is no computer. */
@Component({
  selector: 'local-addressbook-dummy',
  imports: [TranslatePipe],
  template: `
    <div class="setting">
      <strong>{{ 'localAddressbook.driver.Outlook' | translate }}</strong>
      <button class="btn" type="button">
        {{ (isConnected() ? 'localAddressbook.driver.disconnect' : 'localAddressbook.driver.connect') | translate }}
      </button>
    </div>
    <div class="book" [class.small]="layout.smallLayout()">
      <div>
        <strong>{{ 'localAddressbook.addressbook.allContacts' | translate }}</strong>
        <small class="muted">{{ 'localAddressbook.addressbook.numberOfContacts' | translate: contacts }}</small>
      </div>
      <label class="field">
        <span class="label">{{ 'localAddressbook.addressbook.importInterval' | translate }}</span>
        <span class="select">
          <select class="input">
            @for (interval of intervals; track interval) {
              <option>{{ 'localAddressbook.addressbook.importInterval.' + interval | translate }}</option>
            }
          </select>
          <i class="icon icon-chevron-down" aria-hidden="true"></i>
        </span>
      </label>
      @for (use of uses; track use) {
        <label class="field">
          <span class="label">{{ 'localAddressbook.addressbook.' + use | translate }}</span>
          <input class="switch" type="checkbox" role="switch" checked />
        </label>
      }
    </div>
  `,
  styles: `
    .book { display: flex; flex-wrap: wrap; gap: var(--space-4); padding-top: var(--space-3); }
    .small { flex-direction: column; }
    small { display: block; }
  `,
})
export class LocalAddressbookDummyComponent extends ExampleComponent {
  protected readonly layout = inject(LayoutManager);
  protected readonly contacts = contacts;
  protected readonly uses = uses;
  protected readonly intervals = environment.production ? intervals : [...intervals, 'Minutely'];

  protected isConnected(): boolean {
    return (this.parameters()['import-mode'] ?? 'None') !== 'None';
  }
}
