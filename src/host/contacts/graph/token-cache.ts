import type { ICachePlugin, TokenCacheContext } from '@azure/msal-node';
import type { ProviderConfig } from '../../contract/local-addressbook-service';
import type { ProviderConfigStore } from '../service/provider';

export interface GraphConfig extends ProviderConfig {
  /** What opens the account; "delete" forgets it. */
  readonly tokenCache?: string;
  readonly disableProfilePics?: boolean;
}

/** Keeps the tokens of an account in the settings of its connection, which are encrypted. */
export class ConfigCachePlugin implements ICachePlugin {
  /** The library's own memory doesn't have the latest yet. */
  private changed = true;

  constructor(
    private current: GraphConfig,
    private readonly store: ProviderConfigStore,
  ) {}

  get config(): GraphConfig {
    return this.current;
  }

  beforeCacheAccess = async ({ tokenCache }: TokenCacheContext) => {
    if (!this.changed) return;
    tokenCache.deserialize(this.current.tokenCache || '{}');
    this.changed = false;
  };

  afterCacheAccess = async ({ tokenCache }: TokenCacheContext) => {
    const serialized = tokenCache.serialize();
    if (serialized === this.current.tokenCache) return;
    this.current = { ...this.current, tokenCache: serialized };
    await this.store.storeConfig(this.current);
  };

  /** Whoever changes the settings doesn't know the tokens, so they stay. */
  updateConfig(config: GraphConfig): Promise<void> {
    const tokenCache = config.tokenCache === 'delete' ? undefined : this.current.tokenCache;
    return this.set({ ...config, tokenCache });
  }

  wipeTokenCache(): Promise<void> {
    return this.set({ ...this.current, tokenCache: undefined });
  }

  private set(config: GraphConfig): Promise<void> {
    this.current = config;
    this.changed = true;
    return this.store.storeConfig(config);
  }
}
