import type { Observable } from 'rxjs';

/**
 * The part of the maker's library that we call, in the library's own words. It is not public: an edition that has a
 * partner key brings it along.
 */
export interface JabraSdk {
  init(config: SdkConfig): Promise<SdkApi | undefined>;
  /** Has the browser ask which headset this page may reach; browsers only. */
  webHidPairing?(): Promise<void>;
}

export interface SdkConfig {
  readonly partnerKey: string;
  readonly appId: string;
  readonly appName: string;
  readonly tracking?: unknown;
  readonly transport?: unknown;
  readonly logger: { write(event: SdkLogEvent | undefined): void };
}

export interface SdkLogEvent {
  readonly layer: string;
  readonly message: string;
  readonly level: unknown;
}

export interface SdkApi {
  getVersion(): string;
  readonly deviceList: Observable<readonly SdkDevice[]>;
  readonly deviceAdded: Observable<SdkDevice>;
  readonly deviceRemoved: Observable<SdkDevice>;
}

export interface SdkDevice {
  readonly id: { readonly id: string | number };
  readonly name: string;
  readonly serialNumber?: string;
  readonly connectionList: Observable<readonly { readonly id: { readonly transportId: string | number } }[]>;
}

export interface SdkCallControl {
  readonly deviceSignals?: Observable<{
    readonly type: number;
    readonly value: boolean;
    readonly valueType: 'absolute' | 'relative';
  }>;
  takeCallLock(): Promise<boolean>;
  releaseCallLock(): void;
  offHook(value: boolean): void;
  ring(value: boolean): void;
  mute(value: boolean): void;
  hold(value: boolean): void;
}

export interface SdkCallControlFactory {
  supportsCallControl(device: SdkDevice): boolean;
  createCallControl(device: SdkDevice): Promise<SdkCallControl>;
}

/** Its constants lie in several lists, whose members have names of their own. */
export function sdkConstant(sdk: JabraSdk, name: string): unknown {
  for (const list of Object.values(sdk)) if (isObject(list) && name in list) return list[name];
  return undefined;
}

export function createCallControlFactory(sdk: JabraSdk, api: SdkApi): SdkCallControlFactory {
  const Factory = Object.values(sdk).find((entry) => 'createCallControl' in (entry?.prototype ?? {}));
  if (!Factory) throw new Error('The headset library cannot control calls');
  return new Factory(api);
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  (typeof value === 'object' && value !== null) || typeof value === 'function';
