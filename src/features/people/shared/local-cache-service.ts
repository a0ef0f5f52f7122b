import { readJson, writeJson } from '#api/codec/json';
import { Message, type MessageClass } from '#api/codec/message';
import { getLogger } from '#foundation/contract/logging';
import type { BrowserStorageService } from '#foundation/contract/storage';
import { cacheGroup } from '#foundation/storage/browser-storage';

const log = getLogger('LocalCacheService');

/** A kind of messages, or a test for plain values. */
type ElementKind = MessageClass | ((element: unknown) => boolean);

/** What each list of a record holds. */
type Lists<T> = { readonly [K in keyof T as T[K] extends readonly unknown[] ? K : never]: ElementKind };

/** Keeps what the server has told on this device, so that the next start shows it before the server answers. */
export class LocalCacheService {
  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /**
   * The fields as they were written, as far as there are any. What has been damaged is left out, and with it whatever
   * says how current the lists are, so that the server tells all of it again.
   */
  read<T extends object>(key: string, lists: Lists<T>): Partial<T> {
    let stored: unknown;
    // Tells the present value at once.
    this.storage.onUpdate(`${cacheGroup}-${key}`, false, (value) => {
      stored = value;
    })();
    if (!stored) return {};
    const readable: Record<string, readonly unknown[]> = {};
    let isWhole = true;
    for (const [name, kind] of Object.entries<ElementKind>(lists)) {
      const list = (stored as Readonly<Record<string, unknown>>)[name];
      if (Array.isArray(list))
        readable[name] = list.map((one) => readElement(kind, one)).filter((one) => one !== undefined);
      isWhole &&= Array.isArray(list) && readable[name]?.length === list.length;
    }
    if (!isWhole) log.w(`${key} was damaged, or kept in another form`)();
    return { ...(isWhole && stored), ...readable } as Partial<T>;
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

function readElement(kind: ElementKind, element: unknown): unknown {
  if (!isMessageClass(kind)) return kind(element) ? element : undefined;
  try {
    return readJson(kind, JSON.parse(element as string));
  } catch {
    return undefined;
  }
}

const isMessageClass = (kind: ElementKind): kind is MessageClass => kind.prototype instanceof Message;
