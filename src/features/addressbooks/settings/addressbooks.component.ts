import { Component, computed, inject, signal } from '@angular/core';
import { environment } from '#foundation/contract/client';
import { DateHelper } from '#foundation/contract/dates';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import {
  Addressbook,
  AddressbookEntry,
  type AddressbookSettings,
  type AddressbookTreeNode,
  allContacts,
  type FlatNode,
  type ImportInterval,
  ProviderAddressbookTree,
} from '#host/contract/addressbooks';
import { FindError, LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { AddressbookSwitchComponent, type AddressbookUse } from './addressbook-switch.component';
import { driverNameKey } from './driver-name';
import { getImportProgressPercent } from './import-progress';
import { ProgressIndicatorComponent } from './progress-indicator.component';

const log = getLogger('LocalAddressbookSettings');

const intervals: readonly ImportInterval[] = ['None', 'Weekly', 'Daily', 'Hourly'];

/** What each address book is good for, and when its contacts are copied to this computer. */
@Component({
  selector: 'local-addressbook-settings',
  imports: [AddressbookSwitchComponent, ProgressIndicatorComponent, TooltipDirective, TranslatePipe],
  templateUrl: './addressbooks.component.html',
  styleUrl: './addressbooks.component.css',
})
export class LocalAddressbookSettingsComponent {
  private readonly service = inject(LocalAddressbookService);
  private readonly notifications = inject(NotificationService);
  private readonly texts = inject(TranslateService);

  private readonly trees = dataEventToSignal(this.service.availableAddressbooks, { initialValue: [] });
  protected readonly addressbooks = computed(() =>
    this.trees().map((tree) => ({
      providerId: tree.providerId,
      nodes: ProviderAddressbookTree.flattened(tree).filter(hasContacts),
    })),
  );
  /** What address books would allow needs a store on this computer, too. */
  protected readonly lacksStore = computed(() => {
    const nodes = this.addressbooks().flatMap((provider) => provider.nodes.map(({ node }) => node));
    return (
      nodes.some(({ addressbook }) => addressbook.capabilities.importAllowed) &&
      !nodes.some(({ capabilities }) => capabilities.importAllowed)
    );
  });
  protected readonly withoutProvider = dataEventToSignal(this.service.cachedAddressbooksWithoutProvider);
  protected readonly unreadable = dataEventToSignal(this.service.settingsUnreadable);
  private readonly currentImport = dataEventToSignal(this.service.currentImport);
  private readonly queue = dataEventToSignal(this.service.importQueue, { initialValue: [] });
  /** Until the next import, those of which the last one has failed. */
  protected readonly failed = computed(() => {
    const { currentAddressbooks = [], status } = this.currentImport() ?? {};
    return new Set(status === 'Failed' ? currentAddressbooks.map(Addressbook.globalId) : []);
  });
  protected readonly failure = computed(() => this.currentImport()?.failure ?? '');
  protected readonly percent = computed(() => getImportProgressPercent(this.currentImport()));
  protected readonly imports = computed(
    () => this.queue().length + Number(this.currentImport()?.status === 'Running'),
  );
  protected readonly intervals = environment.production ? intervals : [...intervals, 'Minutely' as const];
  /** Not every program has pictures of the people in it. */
  private readonly hasImages = computed(() =>
    this.addressbooks().some(({ nodes }) =>
      nodes.some(({ node }) => node.addressbook.capabilities.loadImages),
    ),
  );
  protected readonly switches = computed((): readonly AddressbookUse[] =>
    this.hasImages()
      ? ['useForSearch', 'useForReverseLookup', 'loadImages']
      : ['useForSearch', 'useForReverseLookup'],
  );

  protected readonly developing = !environment.production;
  protected readonly found = signal<string | undefined>(undefined);
  protected readonly finding = signal(false);

  protected readonly isAll = ({ addressbook }: AddressbookTreeNode) =>
    addressbook.addressbookId === allContacts;
  protected readonly trackId = ({ node }: FlatNode) => Addressbook.globalId(node.addressbook);
  protected readonly formatTime = (time: number) => DateHelper.formatDateTime(time);

  protected update({ addressbook }: AddressbookTreeNode, change: AddressbookSettings): void {
    this.run(this.service.updateSettings(addressbook, change));
  }

  protected importNow({ addressbook }: AddressbookTreeNode): void {
    this.run(this.service.importAddressbooks([addressbook]));
  }

  protected deleteImported({ addressbook }: AddressbookTreeNode): void {
    this.run(this.service.deleteImportedAddressbooks([addressbook], true));
  }

  protected deleteWithoutProvider(): void {
    this.run(this.service.deleteImportedWithoutProvider());
  }

  protected async rescan(): Promise<void> {
    try {
      await this.service.rescanAddressbooks(true);
    } catch (error) {
      log.reason('Rescan of address books', error)();
      const silent = error instanceof FindError ? [...error.errorsByProviderId.keys()] : [];
      const names = this.service.providers.value?.flatMap(({ driverName, id, providerName }) =>
        silent.includes(id) ? providerName || this.texts.getTranslation(driverNameKey(driverName)) : [],
      );
      this.notifications.publishWarn([
        { key: 'localAddressbook.rescanFailed', args: names?.join(', ') },
        { key: 'localAddressbook.rescanFailed.hint' },
      ]);
    }
  }

  protected stopImports(): void {
    this.run(this.service.cancelAllImports());
  }

  protected async findByNumber(number: string): Promise<void> {
    if (this.finding()) return;
    this.finding.set(true);
    const start = performance.now();
    const answer = await this.service.findByNumberUncached(number).catch(() => undefined);
    const name = answer ? AddressbookEntry.getDisplayName(answer.entry) : 'nobody';
    this.found.set(`${name}, after ${Math.round(performance.now() - start)} ms`);
    this.finding.set(false);
  }

  private run(action: Promise<unknown>): void {
    action.catch((error) => this.notifications.publishError(error, { key: 'localAddressbook.failed' }));
  }
}

const hasContacts = ({ node }: FlatNode) => node.sub.length > 0 || node.addressbook.numberOfContacts !== 0;
