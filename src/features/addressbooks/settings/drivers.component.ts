import { Component, inject, signal } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import type { ProviderStatus } from '#host/contract/addressbooks';
import { type AvailableDriver, LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { driverNameKey } from './driver-name';

/** Connects address books of this computer and of the user's accounts. */
@Component({
  selector: 'local-addressbook-drivers',
  imports: [TranslatePipe],
  templateUrl: './drivers.component.html',
})
export class LocalAddressbookDriversComponent {
  private readonly service = inject(LocalAddressbookService);
  private readonly dialogs = inject(DialogService);
  private readonly notifications = inject(NotificationService);
  private readonly texts = inject(TranslateService);

  protected readonly providers = dataEventToSignal(this.service.providers, { initialValue: [] });
  protected readonly available = dataEventToSignal(this.service.availableDrivers, { initialValue: [] });
  protected readonly unavailable = dataEventToSignal(this.service.unavailableDrivers, { initialValue: [] });
  /** The driver or connection that something is being done with. */
  protected readonly busy = signal<string | undefined>(undefined);
  protected readonly nameKey = driverNameKey;

  protected async connect({ driverName, needsConsent }: AvailableDriver): Promise<void> {
    const say = (key: string) => this.texts.getTranslation(key);
    const consent =
      !needsConsent ||
      (await this.dialogs.ask({
        title: say('localAddressbook.driver.consent.title'),
        text: say('localAddressbook.driver.consent'),
        confirm: say('localAddressbook.driver.agree'),
        cancel: say('generic.cancel'),
      }));
    if (consent) await this.run(driverName, () => this.service.addProvider(driverName, {}, true));
  }

  protected logIn({ id }: ProviderStatus): Promise<void> {
    return this.run(id, () => this.service.performAuthentication(id));
  }

  protected disconnect({ id }: ProviderStatus): Promise<void> {
    return this.run(id, () => this.service.removeProvider(id));
  }

  private async run(what: string, action: () => Promise<unknown>): Promise<void> {
    this.busy.set(what);
    try {
      await action();
    } catch (error) {
      this.notifications.publishError(error, { key: 'localAddressbook.driver.failed' });
    } finally {
      this.busy.set(undefined);
    }
  }
}
