/*
 * Wraps the Jabra library's devices and call controls in the smaller interface that the driver
 * uses. Devices arrive through three observables, and each is turned once into a wrapped device
 * that all three share until it is removed. Calls to a control run through one timing helper, and
 * their failures reach the caller as rejected promises. The caller hands such errors to
 * logJabraError, which finds their kind and raises onConnectionLost for those that mean the
 * headset is out of reach.
 */
import { concatMap, map, type Observable, throwError } from 'rxjs';
import { EventDispatcher } from '#foundation/contract/events';
import { StatsLoggingHelper } from '#foundation/contract/formats';
import type { Logger } from '#foundation/contract/logging';
import type { HeadsetFeatures } from '../../../contract/headsets';
import {
  createCallControlFactory,
  type JabraSdk,
  type SdkApi,
  type SdkCallControl,
  type SdkCallControlFactory,
  type SdkDevice,
  sdkConstant,
} from './sdk';
import type { WrappedApi, WrappedCallControl, WrappedDevice } from './sdk-view';

const slowMsecs = 1000;

/** The library does not tell what a device can do; a request that is refused does no harm. */
const features: HeadsetFeatures = {
  busyLightSupported: true,
  ringerSupported: true,
  muteSupported: true,
  holdSupported: true,
  batterySupported: true,
  onlineSupported: true,
  offHookSupported: true,
  uploadRingToneSupported: true,
  uploadImageSupported: true,
};

/** Says how a failure is to be understood; after the first kind, the headset needs to be plugged in again. */
const failures = {
  SDK_USAGE_ERROR: 'was asked in the wrong order, or is used by another program',
  DEVICE_ERROR: 'could not be reached, perhaps only for a moment',
  FEATURE_NOT_SUPPORTED: 'cannot do this',
  UNEXPECTED_ERROR: 'failed unexpectedly',
  INIT_ERROR: 'was not initialised correctly',
} as const;
/**
 * Only these kinds are announced as a lost connection; the others are just logged.
 */
const losing: readonly string[] = ['SDK_USAGE_ERROR', 'DEVICE_ERROR'];

/** Puts the maker's library behind the few words that the driver speaks, and measures each call. */
export class JabraAdapter implements WrappedApi {
  readonly sdkVersion: string;
  readonly deviceList: Observable<readonly WrappedDevice[]>;
  readonly deviceAdded: Observable<WrappedDevice>;
  readonly deviceRemoved: Observable<WrappedDevice>;
  readonly onConnectionLost = new EventDispatcher<string>();

  private readonly timing: StatsLoggingHelper;
  private readonly factory: SdkCallControlFactory;
  /** One control for each device, however often it is reported. */
  private readonly wrapped = new Map<string, Promise<WrappedDevice>>();

  constructor(
    private readonly sdk: JabraSdk,
    api: SdkApi,
    private readonly log: Logger,
  ) {
    this.timing = new StatsLoggingHelper('Headset library', slowMsecs, (text) => log.w(text)());
    this.factory = createCallControlFactory(sdk, api);
    this.sdkVersion = this.timing.wrapActionReturn('IApi.version', () => api.getVersion());
    const wrap = (device: SdkDevice) => this.wrap(device);
    // The devices are wrapped one after the other, so they come out in the order of their arrival,
    // each once the attempt to create its control has ended.
    this.deviceAdded = api.deviceAdded.pipe(concatMap(wrap));
    this.deviceList = api.deviceList.pipe(concatMap((devices) => Promise.all(devices.map(wrap))));
    this.deviceRemoved = api.deviceRemoved.pipe(
      concatMap(async (device) => {
        // Waits for a creation that is still under way, so the driver is told of the very object
        // it got when the device was added. Forgetting it afterwards gives a device that is
        // plugged in again a new control.
        const gone = await this.wrap(device);
        this.wrapped.delete(gone.id);
        return gone;
      }),
    );
  }

  /**
   * Errors that do not come from the library, such as a timeout, have no kind here and raise no
   * event.
   */
  logJabraError(error: unknown, headsetId = ''): void {
    const kind = logSdkError(this.sdk, error, this.log, headsetId);
    if (kind && losing.includes(kind)) this.onConnectionLost.trigger(headsetId);
  }

  private wrap(device: SdkDevice): Promise<WrappedDevice> {
    const id = String(device.id.id);
    const wrapped = this.wrapped.get(id) ?? this.create(id, device);
    // The promise is stored, not its result, and before anything is awaited. When deviceAdded and
    // deviceList report the same device together, the second finds the first one's promise and no
    // second control is created.
    this.wrapped.set(id, wrapped);
    return wrapped;
  }

  private async create(id: string, device: SdkDevice): Promise<WrappedDevice> {
    const { name, serialNumber, connectionList } = device;
    // This only warns; creating the control is tried all the same.
    if (!this.factory.supportsCallControl(device)) this.log.w(`${name} may have no buttons for calls`)();
    // A failure here must not reject: it would end the observable for all later devices. The
    // device is handed on without a control instead, and can then be listed but not commanded.
    const control = await this.factory.createCallControl(device).catch((error) => {
      this.log.w(`A paired device may have the buttons of ${name}`, error)();
      return undefined;
    });
    return {
      id,
      name,
      serialNumber,
      features,
      deviceCallControl: control && wrapCallControl(control, this.timing),
      connectionList: connectionList.pipe(
        map((list) => list.map((one) => ({ transportId: String(one.id.transportId), isChild: false }))),
      ),
    };
  }
}

function wrapCallControl(control: SdkCallControl, timing: StatsLoggingHelper): WrappedCallControl {
  // Being async, this turns an error that the library throws at once into a rejected promise.
  const set = (name: 'hold' | 'mute' | 'ring' | 'offHook') => async (value: boolean) =>
    timing.wrapActionReturn(`ICallControl.${name} ${value}`, () => control[name](value));
  // A control without signals gets an observable that fails on subscription, so the subscriber
  // hears of it through its error handler while requests go on working.
  return {
    deviceSignals:
      control.deviceSignals ?? throwError(() => new Error('callControl.deviceSignals is not defined')),
    hold: set('hold'),
    mute: set('mute'),
    ring: set('ring'),
    offHook: set('offHook'),
    takeCallLock: () => timing.wrapPromise('ICallControl.takeCallLock', () => control.takeCallLock()),
    releaseCallLock: async () =>
      timing.wrapActionReturn('ICallControl.releaseCallLock', () => control.releaseCallLock()),
  };
}

/** Answers the kind of the failure, if it came from the library. */
export function logSdkError(
  sdk: JabraSdk,
  error: unknown,
  log: Logger,
  headsetId = '',
): keyof typeof failures | undefined {
  const type = (error as { type?: unknown } | undefined)?.type;
  const kinds = Object.keys(failures) as (keyof typeof failures)[];
  // An error without a type is not compared at all, as a constant that came back undefined would
  // otherwise match it.
  const kind = type === undefined ? undefined : kinds.find((name) => sdkConstant(sdk, name) === type);
  if (kind) log.w(`${headsetId} ${failures[kind]}`, error)();
  else log.w(`${headsetId} Error is not JabraError type.`, error)();
  return kind;
}
