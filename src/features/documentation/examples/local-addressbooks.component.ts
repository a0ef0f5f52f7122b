import { Component, computed, inject } from '@angular/core';
import { environment } from '#foundation/contract/client';
import { DateHelper } from '#foundation/contract/dates';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { ExampleComponent } from './example';

const intervals = ['None', 'Weekly', 'Daily', 'Hourly'];
const uses = ['useForSearch', 'useForReverseLookup', 'loadImages'];
const contacts = 63;

/** What a driver says, by the parameter `import-index`. */
const connected: Readonly<Record<string, string>> = { 1: 'requiresAuth', 2: 'failed' };
const failures: Readonly<Record<string, string>> = {
  1: 'error.accessDenied.withDriverName',
  2: 'error.withDriverName',
};

/** The address books of a computer that has one; behind it there is no computer. */
@Component({
  selector: 'local-addressbook-dummy',
  imports: [TranslatePipe],
  template: `
    <div class="setting">
      <div>
        <span class="row-name">{{ 'localAddressbook.driver.Outlook' | translate }}</span>
        @if (state(); as text) { <small>{{ 'localAddressbook.driver.' + text | translate }}</small> }
      </div>
      @if (!isConnected() && state()) {
        <i class="icon icon-error tone-danger" role="img" [attr.aria-label]="'localAddressbook.driver.failed' | translate"></i>
      }
      <button class="btn" type="button">
        {{ (isConnected() ? 'localAddressbook.driver.disconnect' : 'localAddressbook.driver.connect') | translate }}
      </button>
    </div>
    @if (isConnected()) {
      <div class="book" [class.small]="layout.smallLayout()">
        <div>
          <strong>{{ 'localAddressbook.addressbook.allContacts' | translate }}</strong>
          <small class="muted">
            {{ 'localAddressbook.addressbook.numberOfContacts' | translate: contacts }} ·
            {{ 'localAddressbook.addressbook.lastImport' | translate: now }}
          </small>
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
        <div class="line">
          @for (action of ['importNow', 'deleteCache']; track action) {
            <button class="btn btn-s" type="button">{{ 'localAddressbook.addressbook.' + action | translate }}</button>
          }
        </div>
      </div>
    }
  `,
  styles: `
    .book { display: flex; flex-wrap: wrap; gap: var(--space-4); padding-top: var(--space-3); }
    .small { flex-direction: column; }
    .icon { color: var(--tone); }
    small { display: block; }
  `,
})
export class LocalAddressbookDummyComponent extends ExampleComponent {
  protected readonly layout = inject(LayoutManager);
  protected readonly contacts = contacts;
  protected readonly uses = uses;
  protected readonly intervals = environment.production ? intervals : [...intervals, 'Minutely'];
  protected readonly now = DateHelper.formatTime(new Date());

  protected readonly isConnected = computed(() => (this.parameters()['import-mode'] ?? 'None') !== 'None');
  protected readonly state = computed(() => {
    const index = this.parameters()['import-index'] ?? '0';
    return this.isConnected() ? (connected[index] ?? 'connected') : failures[index];
  });
}
