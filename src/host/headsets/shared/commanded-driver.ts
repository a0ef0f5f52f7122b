import type { Clock } from '#foundation/clock';
import type { Logger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { DriverName, HeadsetFeatures, HeadsetState } from '../../contract/headsets';
import { HeadsetDriver } from './base-driver';

/** What a headset can be asked for, with the part of its state that then shows it. */
const requests = {
  ring: 'ring',
  mute: 'mute',
  hold: 'localHold',
  offHook: 'onDial',
} as const satisfies Record<string, keyof HeadsetState>;
export type HeadsetRequest = keyof typeof requests;

/** What they offer, as their makers' programs don't tell. */
export const commandedFeatures: HeadsetFeatures = {
  busyLightSupported: false,
  ringerSupported: true,
  muteSupported: true,
  holdSupported: true,
  batterySupported: false,
  onlineSupported: false,
  offHookSupported: true,
  uploadRingToneSupported: false,
  uploadImageSupported: false,
};

/** Whoever waits longer than this will think that the headset is broken. */
const slowMsecs = 3000;
const giveUpMsecs = 10_000;

/** For headsets that take each request by itself and answer it. */
export abstract class CommandedDriver<Device> extends HeadsetDriver<Device> {
  /** A headset whose light may be wrong is told again that it is muted. */
  protected readonly repeatsMute: boolean = true;
  protected isRinging = false;
  protected silenced = false;
  protected readonly slowHeadsets = new Set<string>();

  constructor(
    name: DriverName,
    log: Logger,
    protected readonly clock: Clock,
  ) {
    super(name, log);
  }

  /** Fails when the headset does not do it. */
  protected abstract send(headsetId: string, request: HeadsetRequest, value: boolean): Promise<void>;

  async callOpen(open: boolean): Promise<boolean> {
    this.isCallOpen = open;
    return this.setOnDial(open);
  }

  async ringing(ring: boolean): Promise<boolean> {
    if (ring === this.isRinging) return false;
    this.isRinging = ring;
    await this.updateRing(ring);
    return true;
  }

  /** The headset stays quiet, and its button answers all the same. */
  override async silencedRinging(ring: boolean): Promise<boolean> {
    this.silenced = ring;
    return this.headsets.size > 0;
  }

  setMute(mute: boolean, headsetId = this.activeHeadsetId): Promise<boolean> {
    return this.request(headsetId, 'mute', mute);
  }

  async setLocalHold(hold: boolean, headsetId = this.activeHeadsetId): Promise<boolean> {
    const changed = await this.request(headsetId, 'hold', hold);
    if (changed) await this.setOnDial(!hold);
    return changed;
  }

  async setActiveHeadsetId(headsetId: string | undefined): Promise<void> {
    const previous = this.activeHeadsetId;
    this.activeHeadsetId = headsetId;
    if (!this.isCallOpen || previous === undefined || previous === headsetId) return;
    await this.setLocalHold(false, previous);
    await this.setOnDial(false, previous);
  }

  protected setOnDial(onDial: boolean, headsetId = this.activeHeadsetId): Promise<boolean> {
    return this.request(headsetId, 'offHook', onDial);
  }

  protected setRing(headsetId: string): Promise<boolean> {
    return this.request(headsetId, 'ring', this.isRinging);
  }

  /** Ends early when it is outdated, or a slow headset would go on ringing for a call that has ended. */
  protected async updateRing(ring: boolean): Promise<void> {
    for (const headsetId of [...this.headsets.keys()]) {
      if (ring !== this.isRinging) return;
      await this.setRing(headsetId);
    }
  }

  /** Some headsets only carry the sound. */
  protected hasControls(_headsetId: string): boolean {
    return true;
  }

  /** Brings a headset that comes in the middle of a call up to date. */
  protected async joinCalls(headsetId: string): Promise<void> {
    await this.setRing(headsetId);
    if (this.isCallOpen && headsetId === this.activeHeadsetId) await this.setOnDial(true);
  }

  /** The user has lifted the headset or put it back; a headset that only tells of a press does whatever helps now. */
  protected pressHook(headsetId: string, lifted = !this.isTalking(headsetId)): void {
    const isTalking = this.isTalking(headsetId);
    const canAnswer = this.isRinging || this.silenced || this.listensForOffhook;
    // Putting a headset back refuses no call: it may have been in the hand for something else.
    if (lifted ? isTalking || !canAnswer : !isTalking) return;
    this.updateState(headsetId, { offhook: lifted });
    this.press(headsetId, lifted ? 'Pickup' : 'Hangup');
  }

  protected pressMute(headsetId: string, mute = !this.stateOf(headsetId).mute): void {
    if (!this.isTalking(headsetId) || this.stateOf(headsetId).mute === mute) return;
    this.updateState(headsetId, { mute });
    this.press(headsetId, mute ? 'Mute' : 'UnMute');
  }

  /** Another headset lying on the desk must not end the call. */
  private isTalking(headsetId: string): boolean {
    return this.isCallOpen && headsetId === this.activeHeadsetId && !this.stateOf(headsetId).localHold;
  }

  /** False when the headset is not ours, shows it already or fails. */
  private async request(
    headsetId: string | undefined,
    request: HeadsetRequest,
    value: boolean,
  ): Promise<boolean> {
    if (headsetId === undefined || !this.headsets.has(headsetId) || !this.hasControls(headsetId))
      return false;
    const isShown = this.stateOf(headsetId)[requests[request]] === value;
    // A headset that rings although nobody calls is worse than a request too many.
    const repeats = request === 'ring' ? !value : request === 'mute' && this.repeatsMute;
    if (isShown && !repeats) return false;
    const action = `${request} ${value} for ${headsetId}`;
    this.log.d(`Requested: ${action}`)();
    try {
      await this.watched(headsetId, action, () => this.send(headsetId, request, value));
    } catch (error) {
      this.log.reason(action, error, { logErrorAsWarn: true, logNonErrorAsWarn: true })();
      return false;
    }
    this.updateState(headsetId, { [requests[request]]: value });
    return true;
  }

  /** A headset that never answers must not keep the others waiting. */
  protected async watched<T>(headsetId: string, action: string, run: () => Promise<T>): Promise<T> {
    const start = this.clock.now();
    try {
      return await PromiseHelper.timeoutPromise(run(), giveUpMsecs, `No answer to ${action}`);
    } finally {
      const msecs = this.clock.now() - start;
      if (msecs > slowMsecs && this.headsets.has(headsetId)) {
        this.log.w(`${action} took ${msecs}ms`)();
        this.slowHeadsets.add(headsetId);
        this.publishList();
      }
    }
  }

  protected slowWarning(headsetId: string): readonly string[] {
    return this.slowHeadsets.has(headsetId) ? ['headset.warning.headsetsWithActionDelays'] : [];
  }
}
