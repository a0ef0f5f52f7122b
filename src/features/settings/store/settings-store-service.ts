import type { Observable } from 'rxjs';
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
  readonly store: (json: unknown) => Promise<unknown>;
  readonly end?: () => void;
}

const log = getLogger('SettingsStoreService');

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
      store: (json) => entry.set(json),
      end: () => entry.destroy(),
    };
  }

  /** There an empty text stands for nothing, as no text can be deleted. */
  private onServer(key: string, location: 'Server' | 'ServerProfile'): Place {
    return {
      stored: this.server.observe(key),
      parse: (text?: string) => (text ? JSON.parse(text) : undefined),
      store: (json) => this.server.store(key, JSON.stringify(json) ?? '', location === 'ServerProfile'),
    };
  }
}

class Setting<T> extends SettableDataEventDispatcher<T> implements StoredSetting<T> {
  private readonly updating = PromiseHelper.serialize();
  private readonly subscription;

  constructor(
    private readonly info: StoredSettingInfo<T>,
    private readonly place: Place,
    onSet = async (value: T) => value,
  ) {
    const { key, toJson = (value: T) => value } = info;
    const store = async (value: T) => {
      await place.store(toJson(value));
      return onSet(value);
    };
    // The new value comes back from its place, like those of other windows.
    super(store, false);
    this.subscription = place.stored.subscribe({
      next: (stored) => this.triggerIfChanged(this.read(stored)),
      error: (error) => log.reason(`Setting ${key} cannot be followed`, error)(),
    });
  }

  override get value(): T {
    return this.triggered ? (super.value as T) : this.info.defaultValue;
  }

  update(change: (stored: T) => T): Promise<T> {
    return this.updating.invoke(async () => {
      await this.awaitTriggered();
      return this.set(change(this.value));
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
