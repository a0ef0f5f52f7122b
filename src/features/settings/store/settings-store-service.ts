import { defer, firstValueFrom, type Observable } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import { type IEvent, type Remover, SettableDataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { BrowserStorageService } from '#foundation/contract/storage';
import {
  SettingsStoreService,
  type StoredSetting,
  type StoredSettingInfo,
} from '#ui/frame/contract/settings-store';
import type { ServerSettings } from './server-settings';

/** Where one setting is kept, in the form that this place takes. */
interface Place {
  readonly stored: Observable<unknown>;
  readonly parse: (stored: never) => unknown;
  /** With `basis`, only in its place; answers whether it was still there. */
  readonly store: (json: unknown, basis?: { readonly stored: unknown }) => Promise<boolean>;
  readonly end?: () => void;
}

const log = getLogger('SettingsStoreService');

const toJson = <T>(info: StoredSettingInfo<T>, value: T): unknown =>
  info.toJson ? info.toJson(value) : value;

export class SettingsStoreServiceImpl extends SettingsStoreService {
  readonly onClear: IEvent;
  private readonly remove: Remover;

  constructor(
    private readonly device: BrowserStorageService,
    private readonly server: ServerSettings,
  ) {
    super();
    this.onClear = device.onClear;
    this.remove = server.onClearDevice.on(() => device.clear());
  }

  dataEvent<T>(info: StoredSettingInfo<T>, onSet?: (value: T) => Promise<T>): StoredSetting<T> {
    const { key, storeLocation } = info;
    const place = storeLocation === 'Local' ? this.onDevice(key) : this.onServer(key, storeLocation);
    return new Setting(info, place, onSet);
  }

  clear(): Promise<void> {
    return this.server.clearDevice();
  }

  destroy(): void {
    this.remove();
  }

  private onDevice(key: string): Place {
    const entry = this.device.dataEvent<unknown>(key, 'Browser', undefined);
    return {
      stored: entry.observe(),
      parse: (json) => json,
      store: async (json, basis) => {
        entry.reread();
        if (basis && basis.stored !== entry.value) return false;
        await entry.set(json);
        return true;
      },
      end: () => entry.destroy(),
    };
  }

  /** There an empty text stands for nothing, as no text can be deleted. */
  private onServer(key: string, location: 'Server' | 'ServerProfile'): Place {
    return {
      stored: defer(() => this.server.observe(key)),
      parse: (text?: string) => (text ? JSON.parse(text) : undefined),
      store: (json, basis) =>
        this.server.store(
          key,
          JSON.stringify(json) ?? '',
          location === 'ServerProfile',
          basis && { text: basis.stored as string | undefined },
        ),
    };
  }
}

class Setting<T> extends SettableDataEventDispatcher<T> implements StoredSetting<T> {
  private readonly updating = PromiseHelper.serialize();
  private readonly subscription;

  constructor(
    private readonly info: StoredSettingInfo<T>,
    private readonly place: Place,
    private readonly onSet = async (value: T) => value,
  ) {
    const store = async (value: T) => {
      await place.store(toJson(info, value));
      return onSet(value);
    };
    // The new value comes back from its place, like those of other windows.
    super(store, false);
    this.subscription = place.stored
      .pipe(askAgain((error) => log.reason(`Setting ${info.key} cannot be followed`, error)()))
      .subscribe((stored) => this.triggerIfChanged(this.read(stored)));
  }

  override get value(): T {
    return this.triggered ? (super.value as T) : this.info.defaultValue;
  }

  update(change: (stored: T) => T): Promise<T> {
    return this.updating.invoke(async () => {
      for (;;) {
        const stored = await firstValueFrom(this.place.stored);
        const value = change(this.read(stored));
        if (await this.place.store(toJson(this.info, value), { stored })) return this.onSet(value);
      }
    });
  }

  destroy(): void {
    this.subscription.unsubscribe();
    this.place.end?.();
  }

  private read(stored: unknown): T {
    const { key, defaultValue, fromJson = (json: unknown) => json as T } = this.info;
    try {
      const json = this.place.parse(stored as never);
      return json === undefined ? defaultValue : fromJson(json);
    } catch (error) {
      log.reason(`Setting ${key} is stored in another form`, error)();
      return defaultValue;
    }
  }
}
