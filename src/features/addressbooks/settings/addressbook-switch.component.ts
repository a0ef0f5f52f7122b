import { Component, computed, inject, input } from '@angular/core';
import { bindRequest } from '#features/settings/shared/binding';
import { SettingBoxDirective } from '#features/settings/shared/setting-box.directive';
import type { AddressbookTreeNode } from '#host/contract/addressbooks';
import { LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { TranslatePipe } from '#ui/widgets/translate';

/** What an address book can be good for. */
export type AddressbookUse = 'useForSearch' | 'useForReverseLookup' | 'loadImages';

/** Whether an address book is used in one of these ways. */
@Component({
  selector: 'addressbook-switch',
  imports: [SettingBoxDirective, TranslatePipe],
  template: `
    <input
      class="switch"
      role="switch"
      [setting]="isUsed"
      [attr.aria-label]="('localAddressbook.addressbook.' + use() | translate) + ' ' + title()"
      [disabled]="!isPossible()"
      [attr.title]="
        !isPossible() && node().capabilities.importAllowed
          ? ('localAddressbook.addressbook.reverseLookupNotSupported' | translate)
          : null
      "
    />
  `,
})
export class AddressbookSwitchComponent {
  readonly node = input.required<AddressbookTreeNode>();
  readonly use = input.required<AddressbookUse>();
  /** Of the address book. */
  readonly title = input.required<string>();

  private readonly service = inject(LocalAddressbookService);
  protected readonly isUsed = bindRequest(
    computed(() => !!this.node().settings[this.use()]),
    (on) => this.service.updateSettings(this.node().addressbook, { [this.use()]: on }),
    { errorKey: 'localAddressbook.failed' },
  );
  protected readonly isPossible = computed(() => {
    const { searchText, reverseLookup, loadImages } = this.node().capabilities;
    return { useForSearch: searchText, useForReverseLookup: reverseLookup, loadImages }[this.use()];
  });
}
