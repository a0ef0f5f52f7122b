import { Component, Directive, inject } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import type { ProviderStatus } from '#host/contract/addressbooks';
import { type AvailableDriver, LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { type AppRequest, injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { driverNameKey } from './driver-name';

const failed = 'localAddressbook.driver.failed';

/** A button by itself, as the page on which somebody logs in to one account may stay open for long. */
@Directive({ selector: '[ownRequest]', exportAs: 'ownRequest' })
class OwnRequestDirective {
  readonly request = injectRequest();
}

/** Connects address books of this computer and of the user's accounts. */
@Component({
  selector: 'local-addressbook-drivers',
  imports: [OwnRequestDirective, TranslatePipe],
  templateUrl: './drivers.component.html',
})
export class LocalAddressbookDriversComponent {
  private readonly service = inject(LocalAddressbookService);
  private readonly notifications = inject(NotificationService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);

  protected readonly providers = dataEventToSignal(this.service.providers, { initialValue: [] });
  protected readonly available = dataEventToSignal(this.service.availableDrivers, { initialValue: [] });
  protected readonly unavailable = dataEventToSignal(this.service.unavailableDrivers, { initialValue: [] });
  protected readonly nameKey = driverNameKey;

  protected connect({ driverName, needsConsent }: AvailableDriver, request: AppRequest): void {
    const add = () => this.service.addProvider(driverName, {}, true);
    void request.run(async () => {
      if (!needsConsent) await add();
      // Nobody hears of a login page that was closed, and whoever did so may try again.
      else if (await this.consents())
        add().catch((error) => this.notifications.publishError(error, { key: failed }));
    }, failed);
  }

  protected logIn({ id }: ProviderStatus, request: AppRequest): void {
    void request.run(() => this.service.performAuthentication(id), failed);
  }

  protected disconnect({ id }: ProviderStatus, request: AppRequest): void {
    void request.run(() => this.service.removeProvider(id), failed);
  }

  private consents(): Promise<boolean> {
    const say = (key: string) => this.texts.getTranslation(key);
    return this.dialogs.ask({
      title: say('localAddressbook.driver.consent.title'),
      text: say('localAddressbook.driver.consent'),
      confirm: say('localAddressbook.driver.agree'),
      cancel: say('generic.cancel'),
    });
  }
}
