import { readJson, writeJson } from '#api/codec/json';
import { Message, type MessageClass } from '#api/codec/message';
import { getLogger } from '#foundation/contract/logging';
import { type BrowserStorageService, cacheGroup } from '#foundation/contract/storage';

const log = getLogger('LocalCacheService');

/** Which fields of a record are lists of messages, and of which kind. */
type Lists<T> = { readonly [K in keyof T as T[K] extends readonly Message[] ? K : never]: MessageClass };

/** Keeps what the server has told on this device, so that the next start shows it before the server answers. */
export class LocalCacheService {
  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /** The fields as they were written, as far as there are any. */
  read<T extends object>(key: string, lists: Lists<T>): Partial<T> {
    let stored: unknown;
    // Tells the present value at once.
    this.storage.onUpdate(`${cacheGroup}-${key}`, false, (value) => {
      stored = value;
    })();
    try {
      const fields = Object.entries(stored ?? {}).map(([name, value]) => {
        const kind = (lists as Readonly<Record<string, MessageClass>>)[name];
        return [name, kind ? value.map((text: string) => readJson(kind, JSON.parse(text))) : value];
      });
      return Object.fromEntries(fields);
    } catch (error) {
      log.reason(`${key} was kept in another form`, error)();
      return {};
    }
  }

  write(key: string, fields: object): void {
    const stored = Object.entries(fields).map(([name, value]) => {
      const isList = Array.isArray(value) && value[0] instanceof Message;
      return [name, isList ? value.map(writeJson) : value];
    });
    this.storage
      .storeObject(cacheGroup, key, false, Object.fromEntries(stored))
      .catch((error: unknown) => log.reason(`${key} cannot be kept`, error)());
  }
}
