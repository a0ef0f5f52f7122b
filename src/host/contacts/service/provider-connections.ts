import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { NumberContext } from '#foundation/contract/phone-numbers';
import type { ProviderStatus } from '../../contract/addressbooks';
import type { AvailableDriver, ProviderConfig } from '../../contract/local-addressbook-service';
import type {
  AddressbookConfigStore,
  LocalAddressbookDriver,
  LocalAddressbookProvider,
  StoredProvider,
} from './provider';

const log = getLogger('LocalAddressbookServiceImpl');

interface ProviderConnection {
  readonly driverName: string;
  readonly provider: LocalAddressbookProvider;
  readonly stopListening: Remover;
  status: ProviderStatus;
}

interface Surroundings {
  readonly configStore?: AddressbookConfigStore;
  hasDatabase(): boolean;
  numberContext(): NumberContext | undefined;
  /** A provider has come, gone, or can do something else than before. */
  changed(): void;
}

/** The kinds of address books that there are, and the connections that the user has made with them. */
export class ProviderConnections {
  readonly availableDrivers = new DataEventDispatcher<readonly AvailableDriver[]>();
  readonly statuses = new DataEventDispatcher<readonly ProviderStatus[]>();

  private readonly drivers = new Map<string, LocalAddressbookDriver>();
  private readonly connections = new Map<string, ProviderConnection>();
  /** What the user has begun to connect, with its driver: a login can stay open for long, or for ever. */
  private readonly begun = new Map<string, string>();
  private driverRemovers: Remover[] = [];
  /** Makes ids that no earlier start has given. */
  private idCounter = Date.now();

  constructor(private readonly around: Surroundings) {}

  get providers(): ReadonlyMap<string, LocalAddressbookProvider> {
    return new Map(Array.from(this.connections, ([id, { provider }]) => [id, provider]));
  }

  registerDriver(...drivers: readonly (LocalAddressbookDriver | undefined)[]): void {
    for (const driver of drivers) {
      if (!driver) continue;
      const names = driver.getDriverNames();
      const taken = names.find((name) => this.drivers.has(name));
      if (taken) throw new Error(`LocalAddressbookDriver with name ${taken} already registered`);
      for (const name of names) this.drivers.set(name, driver);
      this.driverRemovers.push(
        driver.available.on((available) => {
          log.i(`Available drivers on ${names} are ${available.map(({ driverName }) => driverName)}`)();
          this.publishDrivers();
        }),
      );
    }
    this.publishDrivers();
  }

  /** Connects again what the user had connected, and for the first time what needs no wish of the user. */
  async connectStored(
    providers: readonly StoredProvider[],
    withoutProviders: readonly string[],
  ): Promise<void> {
    const known = new Set(withoutProviders);
    for (const { providerId, driverName, config } of providers) {
      known.add(driverName);
      await this.add(driverName, config, false, providerId).catch((error) =>
        log.w(`Cannot load config for ${driverName}`, error)(),
      );
    }
    for (const driver of new Set(this.drivers.values())) {
      for (const available of driver.available.value ?? []) {
        const config = driver.autoCreateProviderConfig?.(available);
        if (!config || known.has(available.driverName)) continue;
        await this.add(available.driverName, config, false).catch((error) =>
          log.e(`Cannot create default provider for driver ${available.driverName}`, error)(),
        );
      }
    }
  }

  async add(
    driverName: string,
    config: ProviderConfig,
    allowInteractive: boolean,
    storedId?: string,
  ): Promise<ProviderStatus> {
    const driver = this.drivers.get(driverName);
    const { configStore } = this.around;
    if (!driver) throw new Error('no driver found');
    if (!configStore) throw new Error('no config store available');
    const id =
      storedId || driver.singletonProviderId?.(driverName) || `${driverName}_${String(this.idCounter++)}`;
    // Without its settings, as they can hold what opens the account.
    log.i(`Adding ${id} with driver ${driverName}`)();
    // The next user has drivers of their own, and a login can take its time.
    const isCurrent = () => this.drivers.get(driverName) === driver;
    const stored = await configStore.listProviderStores();
    const isNew = !stored?.providers.some(({ providerId }) => providerId === id);
    const store = await configStore.createProviderStore(id, driverName, config);
    if (isNew && allowInteractive) this.begun.set(id, driverName);
    try {
      const provider = await driver.createProvider(id, driverName, config, store, allowInteractive);
      if (!provider) throw new Error('driver error');
      if (!isCurrent()) {
        await provider.onDestroy();
        throw new Error('driver not available');
      }
      return await this.connect(id, driverName, provider);
    } catch (error) {
      // What worked once may work again at the next start, so only a new one is forgotten.
      if (isNew && isCurrent()) await configStore.deleteProviderStore(id, driverName);
      throw error;
    } finally {
      this.begun.delete(id);
    }
  }

  async remove(id: string): Promise<void> {
    const { driverName, provider } = this.find(id);
    this.disconnect(id);
    this.publishStatuses();
    await this.around.configStore?.deleteProviderStore(id, driverName);
    await provider.onDestroy();
  }

  find(id: string): ProviderConnection {
    const connection = this.connections.get(id);
    if (!connection) throw new Error('id not found');
    return connection;
  }

  /** Also when there is a database all of a sudden. */
  publishStatuses(): void {
    for (const [id, connection] of this.connections) {
      const status = this.statusOf(id, connection);
      if (!EqualityHelper.equals(status, connection.status)) connection.status = status;
    }
    this.statuses.triggerIfChanged(Array.from(this.connections.values(), ({ status }) => status));
    this.around.changed();
  }

  async onDestroy(): Promise<void> {
    const unfinished = [...this.begun];
    await Promise.allSettled(
      unfinished.map(([id, driverName]) => this.around.configStore?.deleteProviderStore(id, driverName)),
    );
    const providers = [...this.providers.values()];
    for (const id of [...this.connections.keys()]) this.disconnect(id);
    const drivers = new Set(this.drivers.values());
    for (const remove of this.driverRemovers.splice(0)) remove();
    this.drivers.clear();
    await Promise.allSettled(providers.map((provider) => provider.onDestroy()));
    await Promise.allSettled([...drivers].map((driver) => driver.onDestroy()));
    this.publishDrivers();
    this.statuses.triggerIfChanged([]);
  }

  private async connect(
    id: string,
    driverName: string,
    provider: LocalAddressbookProvider,
  ): Promise<ProviderStatus> {
    if (this.connections.has(id)) this.disconnect(id);
    const status = this.statusOf(id, { driverName, provider });
    const context = this.around.numberContext();
    if (context) log.reason('updateNumberContext', provider.updateNumberContext(context))();
    const stopListening = provider.readyToUse.on(() => {
      if (this.connections.has(id)) this.publishStatuses();
    });
    this.connections.set(id, { driverName, provider, status, stopListening });
    this.publishStatuses();
    return status;
  }

  private disconnect(id: string): void {
    this.connections.get(id)?.stopListening();
    this.connections.delete(id);
  }

  private statusOf(
    id: string,
    { driverName, provider }: Pick<ProviderConnection, 'driverName' | 'provider'>,
  ): ProviderStatus {
    const ready = provider.readyToUse.value;
    const capabilities = ready?.providerCapabilities ?? {};
    return {
      id,
      driverName,
      providerName: ready?.providerName,
      readyForListAddressbooks: !!ready?.readyForListAddressbooks,
      readyForImport: !!capabilities.listAllSupport && this.around.hasDatabase(),
      requiresAuth: !!ready?.requiresAuth,
      capabilities,
    };
  }

  private publishDrivers(): void {
    const drivers = [...new Set(this.drivers.values())];
    this.availableDrivers.triggerIfChanged(drivers.flatMap((driver) => driver.available.value ?? []));
  }
}
