import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { Logger } from '#foundation/contract/logging';
import {
  type DriverName,
  type HeadsetAction,
  type HeadsetActionType,
  type HeadsetFeatures,
  type HeadsetInfo,
  HeadsetIntegrationService,
  type HeadsetList,
  type HeadsetState,
  type HeadsetWarning,
  type MediaDevice,
} from '../../contract/headsets';

/** What a driver knows of a headset before its microphone and speaker are found. */
export interface DescribedHeadset {
  readonly headsetId: string;
  readonly deviceId: string;
  readonly label: string;
  /** Part of the names that the system gives to its microphone and speaker. */
  readonly audioNames: readonly (string | undefined)[];
  readonly warnings: readonly string[];
  readonly features: HeadsetFeatures;
}

export const initialState = (headsetId: string): HeadsetState => ({
  headsetId,
  onDial: false,
  mute: false,
  localHold: false,
  ring: false,
  lock: false,
  offhook: false,
});

/** Keeps the headsets of one maker and tells of them; what each maker's devices can be told, the drivers know. */
export abstract class HeadsetDriver<Device> extends HeadsetIntegrationService {
  readonly headsetList = new DataEventDispatcher<HeadsetList>();
  readonly headsetStates = new DataEventDispatcher<readonly HeadsetState[]>();
  readonly headsetWarnings = new DataEventDispatcher<readonly HeadsetWarning[]>();
  readonly onHeadsetState = new EventDispatcher<HeadsetState>();
  readonly onHeadsetAction = new EventDispatcher<HeadsetAction>();

  /** Whether two headsets of the same name may both have the same microphone and speaker. */
  protected readonly sharesAudioDevices: boolean = false;
  /** Those that are plugged in, by their headset id. */
  protected readonly headsets = new Map<string, Device>();
  protected activeHeadsetId?: string;
  protected isCallOpen = false;
  protected listensForOffhook = false;

  private readonly states = new Map<string, HeadsetState>();
  /** Absent until the window that phones has told of them. */
  private audio?: { readonly inputs: readonly MediaDevice[]; readonly outputs: readonly MediaDevice[] };
  private scanned = false;

  constructor(
    protected readonly name: DriverName,
    protected readonly log: Logger,
  ) {
    super();
  }

  /** In the order in which they choose among audio devices of the same name. */
  protected abstract describeHeadsets(): readonly DescribedHeadset[];

  async updateMediaDevices(inputs: readonly MediaDevice[], outputs: readonly MediaDevice[]): Promise<void> {
    this.audio = { inputs, outputs };
    this.publishList();
  }

  async listenForOffhook(listen: boolean): Promise<boolean> {
    this.listensForOffhook = listen;
    return this.headsets.size > 0;
  }

  /** A headset stays quiet when the user has silenced a call. */
  async silencedRinging(_ring: boolean): Promise<boolean> {
    return false;
  }

  async allowHeadsetConnection(_driver: DriverName): Promise<void> {}

  protected stateOf(headsetId: string): HeadsetState {
    return this.states.get(headsetId) ?? initialState(headsetId);
  }

  protected attach(headsetId: string, device: Device): void {
    this.headsets.set(headsetId, device);
    this.updateState(headsetId, {});
  }

  protected detach(headsetId: string): void {
    if (!this.headsets.delete(headsetId)) return;
    this.states.delete(headsetId);
    this.publishStates();
    this.publishList();
  }

  /** Late answers of an unplugged headset change nothing. */
  protected updateState(headsetId: string, change: Partial<HeadsetState>): void {
    if (!this.headsets.has(headsetId)) return;
    const state = { ...this.stateOf(headsetId), ...change };
    this.states.set(headsetId, state);
    this.publishStates();
    this.onHeadsetState.trigger(state);
    this.publishList();
  }

  protected press(headsetId: string, headsetActionType: HeadsetActionType): void {
    this.log.i(`${headsetActionType} pressed on ${headsetId}`)();
    this.onHeadsetAction.trigger({ headsetId, headsetActionType });
  }

  protected triggerFirstScanDone(): void {
    this.scanned = true;
    this.publishList();
  }

  protected publishList(): void {
    const inputs = new FreeDevices(this.audio?.inputs, this.sharesAudioDevices);
    const outputs = new FreeDevices(this.audio?.outputs, this.sharesAudioDevices);
    const headsets = this.describeHeadsets().flatMap((headset): HeadsetInfo[] => {
      const { audioNames, features, ...described } = headset;
      const input = inputs.take(audioNames);
      const output = input && outputs.take(audioNames);
      if (!output) return [];
      const [audioInputDeviceId, audioOutputDeviceId] = [input.deviceId, output.deviceId];
      return [{ ...described, ...features, driverType: this.name, audioInputDeviceId, audioOutputDeviceId }];
    });
    // Before that, headsets that were there all the time would later look like new ones.
    const scanned = this.scanned && !!this.audio;
    this.headsetList.triggerIfChanged({
      firstScanDone: scanned,
      scannedDrivers: scanned ? [this.name] : [],
      headsets,
    });
  }

  private publishStates(): void {
    this.headsetStates.triggerIfChanged([...this.states.values()]);
  }
}

/** Two headsets of the same name each get devices of their own, unless they share them. */
class FreeDevices {
  private free: readonly MediaDevice[];

  constructor(
    devices: readonly MediaDevice[] = [],
    private readonly shared: boolean,
  ) {
    this.free = devices.filter(({ defaultDevice }) => !defaultDevice);
  }

  take(names: readonly (string | undefined)[]): MediaDevice | undefined {
    const found = this.free.find(({ label }) => names.some((name) => name && label.includes(name)));
    if (!this.shared) this.free = this.free.filter((device) => device !== found);
    return found;
  }
}
