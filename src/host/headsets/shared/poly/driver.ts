import type { Clock } from '#foundation/clock';
import type { Logger } from '#foundation/contract/logging';
import type { DescribedHeadset } from '../base-driver';
import { CommandedDriver, commandedFeatures, type HeadsetRequest } from '../commanded-driver';
import { type PolyDeviceInfo, type PolyResponse, type SpokesEvent, SpokesResponseType } from './answers';
import { PolyHub } from './hub';

/** How soon to look again; most people have no such headset, so nothing found means a long pause. */
const pauses = {
  connectionOnline: 2000,
  connectionOnlineNoDeviceAttached: 5000,
  connectionOffline: 30_000,
};
const eventPauseMsecs = 400;

interface PolyHeadset {
  readonly info: PolyDeviceInfo;
  /** Absent when the hub would not open one; then the buttons are not heard. */
  readonly session?: string;
}

export interface PolySurroundings {
  /** Under this name the hub knows us. */
  readonly pluginName: string;
  readonly get: (path: string) => Promise<string>;
  readonly log: Logger;
  readonly clock: Clock;
}

/** Reaches its headsets through the maker's hub, a program on the user's machine that speaks HTTP. */
export class HeadsetDriverPolyImpl extends CommandedDriver<PolyHeadset> {
  protected override readonly repeatsMute = false;

  private readonly hub: PolyHub;
  /** Kept for ever, so that a headset which comes back is the same one. */
  private readonly ids = new Map<string, string>();
  private isRegistered = false;
  private ended = false;
  private stopWaiting = () => {};

  constructor({ pluginName, get, log, clock }: PolySurroundings) {
    super('POLY', log, clock);
    this.hub = new PolyHub(pluginName, get, log);
    void this.keepLooking();
  }

  async destroy(): Promise<void> {
    this.ended = true;
    this.stopWaiting();
    await this.disconnect();
  }

  protected describeHeadsets(): readonly DescribedHeadset[] {
    return [...this.headsets]
      .sort(([, a], [, b]) => (a.info.productId ?? 0) - (b.info.productId ?? 0))
      .map(([headsetId, { info }]) => ({
        headsetId,
        features: commandedFeatures,
        deviceId: String(info.baseSerialNumber ?? ''),
        label: info.productName ?? '',
        audioNames: [info.productName],
        warnings: this.slowWarning(headsetId),
      }));
  }

  /** The hub knows neither hold nor hook; the headset shows them by itself. */
  protected async send(_headsetId: string, request: HeadsetRequest, value: boolean): Promise<void> {
    if (request !== 'ring' && request !== 'mute') return;
    if (!(await this.hub[request](value))) throw new Error('The hub does not answer');
  }

  private async keepLooking(): Promise<void> {
    const pause = await this.lookForHeadsets();
    if (this.ended) return;
    this.triggerFirstScanDone();
    this.stopWaiting = this.clock.after(pauses[pause], () => void this.keepLooking());
  }

  private async lookForHeadsets(): Promise<keyof typeof pauses> {
    const answer = await this.hub.devices();
    if (answer && !answer.isError) {
      await this.takeDevices([answer.result].flat().filter((info) => !!info) as PolyDeviceInfo[]);
      return 'connectionOnline';
    }
    if (answer?.err?.description === 'There are no supported devices') {
      await this.takeDevices([]);
      return 'connectionOnlineNoDeviceAttached';
    }
    await this.disconnect();
    return 'connectionOffline';
  }

  private async takeDevices(infos: readonly PolyDeviceInfo[]): Promise<void> {
    const present = infos.map((info) => this.idOf(info));
    for (const headsetId of this.headsets.keys()) {
      if (!present.includes(headsetId)) this.detach(headsetId);
    }
    for (const info of infos) if (!this.headsets.has(this.idOf(info))) await this.take(info);
  }

  private idOf({ baseSerialNumber, uid }: PolyDeviceInfo): string {
    const identity = String(baseSerialNumber || uid);
    const headsetId = this.ids.get(identity) ?? `POLY${this.ids.size + 1}`;
    this.ids.set(identity, headsetId);
    return headsetId;
  }

  private async take(info: PolyDeviceInfo): Promise<void> {
    const answer = await this.hub.attach(info.uid);
    if (!answer || this.ended) return;
    const headsetId = this.idOf(info);
    const session = answer.type === SpokesResponseType.SessionHash ? String(answer.result) : undefined;
    if (session === undefined) this.log.w(`Session Registration Error for device ${info.uid}`)();
    else await this.register();
    const headset = { info, session };
    this.attach(headsetId, headset);
    void this.listen(headsetId, headset);
    await this.joinCalls(headsetId);
  }

  private async register(): Promise<void> {
    if (this.isRegistered) return;
    const answer = await this.hub.register();
    if (answer?.isError && answer.err?.description !== 'Plugin exists') {
      this.log.w('The hub refuses us', answer.err)();
      return;
    }
    this.isRegistered = succeeded(await this.hub.activate());
  }

  /** Until the headset goes. */
  private async listen(headsetId: string, headset: PolyHeadset): Promise<void> {
    const { session } = headset;
    if (session === undefined || this.headsets.get(headsetId) !== headset) return;
    const answer = await this.hub.events(session);
    if (this.headsets.get(headsetId) !== headset) return;
    if (answer?.isError && /^(Invalid|Empty) session id$/.test(answer.err?.description ?? '')) {
      // The next look finds it again and opens a new one.
      this.detach(headsetId);
      return;
    }
    if (Array.isArray(answer?.result)) for (const event of answer.result) this.hear(headsetId, event);
    this.clock.after(eventPauseMsecs, () => void this.listen(headsetId, headset));
  }

  private hear(headsetId: string, { eventName }: SpokesEvent): void {
    switch (eventName?.toLowerCase()) {
      case 'talk':
        this.pressHook(headsetId);
        break;
      case 'mute':
        this.pressMute(headsetId);
        break;
      case 'muteon':
        this.pressMute(headsetId, true);
        break;
      case 'muteoff':
        this.pressMute(headsetId, false);
        break;
    }
  }

  private async disconnect(): Promise<void> {
    const sessions = [...this.headsets.values()].flatMap(({ session }) => session ?? []);
    for (const headsetId of this.headsets.keys()) this.detach(headsetId);
    if (this.isRegistered) await this.hub.unregister();
    this.isRegistered = false;
    for (const session of sessions) await this.hub.release(session);
  }
}

const succeeded = (answer: PolyResponse | undefined) => !!answer && !answer.isError;
