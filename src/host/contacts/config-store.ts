import { createHash } from 'node:crypto';
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { RejectionReason } from '#foundation/contract/errors';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { AddressbookSettings } from '../contract/addressbooks';
import type { ProviderConfig } from '../contract/local-addressbook-service';
import { cipherKeyOf, decryptText, encryptText } from './config-cipher';
import type { AddressbookConfig, AddressbookConfigStore, ProviderConfigStore } from './service/provider';

const log = getLogger('AddressbookConfigStoreFile');

const empty: AddressbookConfig = {
  providers: [],
  addressbookSettings: [],
  driverNamesWithoutProviders: [],
};

export interface StoreOwner {
  readonly userName: string;
  readonly userId: number;
  readonly userCompanyId: number;
  /** From the server; without it, nothing secret is written. */
  readonly userKey?: string;
}

/** Another program can hold the file for a moment. */
const readAttempts = 3;
const readPauseMsecs = 200;

const plain = (text: string) => text.replaceAll(/[^a-z\d_.]/gi, '');

/** Another user, company or key leads to another file. */
export function storeFileName({ userName, userId, userCompanyId, userKey = '' }: StoreOwner): string {
  const user = plain(userName.trim().toLowerCase());
  const hash = createHash('sha256')
    .update(`${user}${userKey.slice(0, 4)}userId:${userId}userCompanyId:${userCompanyId}`)
    .digest('base64')
    .slice(0, 12);
  return `addressbooks-${user}_${plain(hash)}.json`;
}

/** One file for each user, with what the address books remember between two starts. */
export class AddressbookConfigStoreFile implements AddressbookConfigStore {
  private content: AddressbookConfig | undefined = empty;
  private path: string | undefined;
  private key: Buffer | undefined;
  /** Why the file could not be read: what it holds is not to be replaced by less. */
  private unreadable: RejectionReason | undefined;
  /** Each change builds on the one before it. */
  private changes = PromiseHelper.serialize();

  /** `reset` forgets what this user had. */
  login(folder: string, owner: StoreOwner, reset = false): Promise<void> {
    return this.changes.invoke(async () => {
      this.path = join(folder, storeFileName(owner));
      this.unreadable = undefined;
      this.key = owner.userKey ? await cipherKeyOf(owner.userKey) : undefined;
      if (reset) await rm(this.path, { force: true });
      this.content = await this.load(this.path);
    });
  }

  logout(): Promise<void> {
    return this.changes.invoke(async () => {
      // A late change must not write over what this user had.
      this.path = undefined;
      this.content = empty;
    });
  }

  listProviderStores(): Promise<AddressbookConfig | undefined> {
    return this.changes.invoke(async () => this.content);
  }

  async createProviderStore(
    providerId: string,
    driverName: string,
    initialConfig: ProviderConfig,
  ): Promise<ProviderConfigStore> {
    if (!driverName) throw new Error('No driver name');
    const owner = this.path;
    const storeConfig = async (config: ProviderConfig) => {
      // It may belong to the user before this one.
      if (owner !== this.path) return;
      await this.change(({ providers, driverNamesWithoutProviders, ...rest }) => ({
        ...rest,
        providers: [
          ...providers.filter((one) => one.providerId !== providerId),
          { providerId, driverName, config },
        ],
        driverNamesWithoutProviders: driverNamesWithoutProviders.filter((name) => name !== driverName),
      }));
    };
    await storeConfig(initialConfig);
    return { storeConfig };
  }

  deleteProviderStore(providerId: string, driverName: string): Promise<void> {
    return this.change(({ providers: all, driverNamesWithoutProviders: names, ...rest }) => {
      const providers = all.filter((one) => one.providerId !== providerId);
      const isLast = !providers.some((one) => one.driverName === driverName) && !names.includes(driverName);
      return { ...rest, providers, driverNamesWithoutProviders: isLast ? [driverName, ...names] : names };
    });
  }

  storeImportConfig(providerId: string, addressbookId: string, settings: AddressbookSettings): Promise<void> {
    return this.change(({ addressbookSettings, ...rest }) => ({
      ...rest,
      addressbookSettings: [
        ...addressbookSettings.filter(
          (one) => one.providerId !== providerId || one.addressbookId !== addressbookId,
        ),
        { ...settings, providerId, addressbookId },
      ],
    }));
  }

  private change(update: (content: AddressbookConfig) => AddressbookConfig): Promise<void> {
    return this.changes.invoke(async () => {
      this.content = update(this.content ?? empty);
      if (!this.path) return;
      if (this.unreadable) throw this.unreadable;
      await this.save(this.path, this.content);
    });
  }

  private async load(path: string): Promise<AddressbookConfig | undefined> {
    let text: string | undefined;
    try {
      text = await readIfThere(path);
    } catch (cause) {
      log.w(`Cannot read ${path}`, cause)();
      this.unreadable = RejectionReason.from(undefined, { titleKey: 'localAddressbook.unreadable' });
      return undefined;
    }
    if (text === undefined) return empty;
    try {
      const { encrypted, ...content } = JSON.parse(text);
      if (encrypted && !this.key) throw new Error('There is no key');
      return { ...empty, ...(encrypted ? JSON.parse(decryptText(encrypted, this.key!)) : content) };
    } catch (error) {
      log.w(`Cannot make sense of ${path}`, error)();
      return undefined;
    }
  }

  private async save(
    path: string,
    { providers, addressbookSettings, driverNamesWithoutProviders }: AddressbookConfig,
  ): Promise<void> {
    const text = JSON.stringify({
      providers: this.key ? providers : providers.map(withoutSecrets),
      addressbookSettings,
      driverNamesWithoutProviders,
    });
    await mkdir(dirname(path), { recursive: true });
    // Moved into place, so that a crash leaves either the old file or the new one.
    const written = `${path}.new`;
    const content = this.key ? JSON.stringify({ encrypted: encryptText(text, this.key) }) : text;
    await writeFile(written, content, { mode: 0o600 });
    await rename(written, path);
  }
}

async function readIfThere(path: string): Promise<string | undefined> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await readFile(path, 'utf8');
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
      if (attempt === readAttempts) throw error;
      await PromiseHelper.delay(readPauseMsecs);
    }
  }
}

const withoutSecrets = <T extends { readonly config: ProviderConfig }>(provider: T): T => ({
  ...provider,
  config: { ...provider.config, tokenCache: undefined },
});
