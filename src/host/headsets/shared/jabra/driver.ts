/*
 * Drives Jabra headsets: it takes devices from the wrapped library, turns their signals into
 * presses of buttons and sends them the requests of the base class. A headset obeys only while its
 * call lock is held, so a request takes the lock first, and updateLocks later settles which
 * headsets keep it. That choice is worked out afresh from the ringing, silenced, open call and
 * listening states, so these must be set before it runs. The lifted flag of each headset tells a
 * real press from the echo of a request.
 */
import { type Observable, Subscription } from 'rxjs';
import type { Clock } from '#foundation/clock';
import type { Logger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { DriverName } from '../../../contract/headsets';
import type { DescribedHeadset } from '../base-driver';
import { CommandedDriver, type HeadsetRequest } from '../commanded-driver';
import {
  type WrappedApi,
  type WrappedCallControlSignal,
  type WrappedConnection,
  type WrappedDevice,
  WrappedSignalType,
} from './sdk-view';

/** Whoever has no such headset should not wait longer to hear it. */
const firstScanMsecs = 6000;
/** Calls often follow each other, and another program could take the headset in between. */
const keepLockMsecs = 5000;

/**
 * What is known of one attached device; its subscriptions are ended when it is released, replaced
 * by a newer report or the driver is destroyed.
 */
interface JabraHeadset {
  readonly device: WrappedDevice;
  readonly subscriptions: Subscription;
  connections: readonly WrappedConnection[];
  /** As last demanded or reported: what repeats it is an echo, and no press of a button. */
  lifted: boolean;
}

export interface JabraSurroundings {
  readonly api: WrappedApi;
  readonly log: Logger;
  readonly clock: Clock;
  /** Has the user choose a device, where the system demands it. */
  readonly allow?: () => Promise<void>;
}

/** These headsets listen to one program at a time, so each request needs the headset's lock. */
export class HeadsetDriverJabraImpl extends CommandedDriver<JabraHeadset> {
  /**
   * From serial number or device id to headset id. Entries are never removed, so a headset that is
   * plugged in again gets its old id back.
   */
  private readonly ids = new Map<string, string>();
  /**
   * Headsets whose lock could not be had at the last attempt; the next successful one clears the
   * mark.
   */
  private readonly lockedByOthers = new Set<string>();
  private readonly lost = new Set<string>();
  /**
   * Taking and releasing locks goes through this one queue for all headsets.
   */
  private readonly locking = PromiseHelper.serialize();
  private readonly subscriptions = new Subscription();
  private readonly stopScan: () => void;
  private stopUnlocking = () => {};
  /**
   * The last device list from the library; the first scan is done once each of these has been
   * taken.
   */
  private listed: readonly WrappedDevice[] = [];

  constructor(private readonly around: JabraSurroundings) {
    const { api, log, clock } = around;
    super('JABRA', log, clock);
    log.i(`SDK version ${api.sdkVersion}`)();
    // Without any device the list stays empty and never completes the scan, so this timer has to.
    this.stopScan = clock.after(firstScanMsecs, () => this.triggerFirstScanDone());
    this.subscriptions.add(api.onConnectionLost.on((headsetId) => this.lose(headsetId)));
    this.subscriptions.add(this.follow(api.deviceAdded, (device) => this.take(device)));
    this.subscriptions.add(this.follow(api.deviceRemoved, ({ id }) => this.release(id)));
    const list = this.follow(api.deviceList, (devices) => {
      this.listed = devices;
      this.checkFirstScan();
    });
    this.subscriptions.add(list);
  }

  destroy(): void {
    this.stopScan();
    this.stopUnlocking();
    this.subscriptions.unsubscribe();
    // The subscriptions of single headsets are not part of the driver's own and need ending by
    // themselves.
    for (const { subscriptions } of this.headsets.values()) subscriptions.unsubscribe();
  }

  override async allowHeadsetConnection(driver: DriverName): Promise<void> {
    if (driver === 'JABRA') await this.around.allow?.();
  }

  override async callOpen(open: boolean): Promise<boolean> {
    this.isCallOpen = open;
    // The lock comes before the request to go off hook; at the end of a call it is the other way
    // round, as going on hook needs the lock too.
    if (open) await this.updateLocks();
    const changed = await this.setOnDial(open);
    if (!open) {
      this.stopUnlocking();
      // The timer decides by the state it finds when it fires. If a call ends and the next one
      // opens 3 seconds later, updateLocks finds an open call after 5 seconds and the active
      // headset stays locked.
      this.stopUnlocking = this.clock.after(keepLockMsecs, () => void this.updateLocks());
    }
    return changed;
  }

  override async listenForOffhook(listen: boolean): Promise<boolean> {
    await super.listenForOffhook(listen);
    await this.updateLocks();
    return listen;
  }

  override async silencedRinging(ring: boolean): Promise<boolean> {
    // Sets the silenced flag that updateLocks reads next.
    await super.silencedRinging(ring);
    await this.updateLocks();
    return ring;
  }

  override async setActiveHeadsetId(headsetId: string | undefined): Promise<void> {
    // The previous headset must leave hold and go on hook while its lock is still held; only then
    // does updateLocks free it and take the new one.
    await super.setActiveHeadsetId(headsetId);
    if (this.isCallOpen) await this.updateLocks();
  }

  /** Without a call, the headset stays free for other programs. */
  protected override async joinCalls(headsetId: string): Promise<void> {
    if (!this.isRinging && !this.isCallOpen) return;
    await super.joinCalls(headsetId);
    // Joining asks for ringing to stop even where none is shown, and that request takes the lock.
    // A second headset plugged in during a call is therefore locked for a moment and has to be
    // freed here.
    await this.updateLocks();
  }

  protected override async updateRing(ring: boolean): Promise<void> {
    if (ring) await this.updateLocks();
    await super.updateRing(ring);
    // The request to stop ringing needs the lock as well, so it is given up only afterwards.
    if (!ring) await this.updateLocks();
  }

  protected override hasControls(headsetId: string): boolean {
    return !!this.headsets.get(headsetId)?.device.deviceCallControl;
  }

  protected async send(headsetId: string, request: HeadsetRequest, value: boolean): Promise<void> {
    // Does not reject when the lock is refused, which is why the state is checked below. A lock
    // already held costs nothing.
    await this.setLock(headsetId, true);
    const headset = this.headsets.get(headsetId);
    const control = headset?.device.deviceCallControl;
    if (!control || !this.stateOf(headsetId).lock) throw new Error(`Headset cannot be locked ${headsetId}`);
    const before = headset.lifted;
    // Set before sending, as the headset may report the change while the request is running. After
    // offHook true, a signal of true equals this value and is dropped instead of counting as a
    // pickup.
    if (request === 'offHook') headset.lifted = value;
    try {
      await control[request](value);
    } catch (error) {
      // The request failed, so the next signal has to be compared with the earlier position again.
      headset.lifted = before;
      this.around.api.logJabraError(error, headsetId);
      // Thrown on so that the base class answers false and leaves the shown state as it was.
      throw error;
    }
  }

  protected describeHeadsets(): readonly DescribedHeadset[] {
    // Compares digits as numbers, so device '9' comes before '10'.
    return [...this.headsets]
      .sort(([, a], [, b]) => a.device.id.localeCompare(b.device.id, undefined, { numeric: true }))
      .map(([headsetId, { device }]) => ({
        headsetId,
        deviceId: device.id,
        label: device.name,
        audioNames: [device.name, this.parentOf(headsetId)?.device.name],
        warnings: this.warningsOf(headsetId),
        features: device.features,
      }));
  }

  private warningsOf(headsetId: string): readonly string[] {
    const { device, connections } = this.headsets.get(headsetId)!;
    const hasControls = device.features.offHookSupported && device.deviceCallControl;
    // At most one of the first three warnings is shown, the most pressing first: a headset held
    // elsewhere is not also called lost. The others can be added to it.
    return [
      this.lockedByOthers.has(headsetId)
        ? 'headset.warning.lockedByOtherApps'
        : this.lost.has(headsetId)
          ? 'headset.warning.lostConnection'
          : !hasControls && 'headset.warning.noCallControlSupport',
      connections.length > 1 && 'headset.warning.sameDeviceConnectedMultipleTimes',
      ...this.slowWarning(headsetId),
    ].filter((warning) => warning !== false);
  }

  private follow<T>(values: Observable<T>, next: (value: T) => void): Subscription {
    // An observable that fails would otherwise raise an unhandled error. A control without signals
    // ends up here, and its headset stays listed.
    const error = (reason: unknown) =>
      this.log.reason('Hearing of devices', reason, { logErrorAsWarn: true })();
    return values.subscribe({ next, error });
  }

  /** The list may be empty only because the search has just begun. */
  private checkFirstScan(): void {
    const known = new Set([...this.headsets.values()].map(({ device }) => device.id));
    // Called after each list and each taken device, as either may come last. With '1' and '2'
    // listed and only '1' taken it goes on waiting; taking '2' completes the scan.
    if (!this.listed.length || this.listed.some(({ id }) => !known.has(id))) return;
    this.stopScan();
    this.triggerFirstScanDone();
  }

  private take(device: WrappedDevice): void {
    const identity = device.serialNumber || device.id;
    // The first identity becomes JABRA1000 and the next JABRA1001. When the first returns, it is
    // found in the map and is JABRA1000 again.
    const headsetId = this.ids.get(identity) ?? `JABRA${1000 + this.ids.size}`;
    this.ids.set(identity, headsetId);
    // The same headset may be reported anew without a removal; if the old device were still
    // followed, its signals would count for the same id.
    this.headsets.get(headsetId)?.subscriptions.unsubscribe();
    const headset = { device, subscriptions: new Subscription(), connections: [], lifted: false };
    // Attached before listening, as an observable may emit during the subscription and the
    // handlers look the headset up by its id.
    this.attach(headsetId, headset);
    this.listen(headsetId, headset);
    this.checkFirstScan();
    void this.joinCalls(headsetId);
  }

  private listen(headsetId: string, headset: JabraHeadset): void {
    const { device, subscriptions } = headset;
    const connections = this.follow(device.connectionList, (list) => {
      headset.connections = list;
      this.publishList();
    });
    subscriptions.add(connections);
    const signals = device.deviceCallControl?.deviceSignals;
    if (signals) subscriptions.add(this.follow(signals, (signal) => this.hear(headsetId, headset, signal)));
  }

  private hear(headsetId: string, headset: JabraHeadset, signal: WrappedCallControlSignal): void {
    const { type, value, valueType } = signal;
    this.log.d(`Signal ${type} ${value} of ${headsetId}`)();
    switch (type) {
      case WrappedSignalType.HOOK_SWITCH:
      case WrappedSignalType.OFF_HOOK:
        if (value === headset.lifted) return;
        // Noted even if pressHook then ignores the movement, so that the opposite one is still
        // seen as a change.
        headset.lifted = value;
        this.pressHook(headsetId, value);
        break;
      case WrappedSignalType.PHONE_MUTE:
        // An absolute value is the new mute state. Otherwise true stands for a press that toggles:
        // a muted headset is unmuted, and a following false does nothing.
        if (valueType === 'absolute') this.pressMute(headsetId, value);
        else if (value) this.pressMute(headsetId);
        break;
      case WrappedSignalType.REJECT_CALL:
        // During an open call this is ignored, since 'Hangup' is also what putting back the
        // headset in use reports.
        if (value && this.isRinging && !this.isCallOpen) this.press(headsetId, 'Hangup');
        break;
    }
  }

  private release(deviceId: string): void {
    const [headsetId] = [...this.headsets].find(([, { device }]) => device.id === deviceId) ?? [];
    // One that only lies out of reach of its dongle comes back by itself.
    if (headsetId === undefined || this.parentOf(headsetId)) return;
    // Collected before anything is detached, as parentOf finds a parent only while it is among the
    // headsets.
    const children = [...this.headsets.keys()].filter(
      (id) => this.parentOf(id) === this.headsets.get(headsetId),
    );
    for (const id of [headsetId, ...children]) {
      this.headsets.get(id)?.subscriptions.unsubscribe();
      // The id is used again when the headset returns, so marks left behind would show old
      // warnings.
      for (const marked of [this.lockedByOthers, this.lost, this.slowHeadsets]) marked.delete(id);
      this.detach(id);
    }
  }

  /**
   * A child shares a transport id with its parent: a child connection with '5' belongs to the
   * headset that has '5' in a connection that is not a child's.
   */
  private parentOf(headsetId: string): JabraHeadset | undefined {
    const link = this.headsets.get(headsetId)?.connections.find(({ isChild }) => isChild);
    if (!link) return undefined;
    return [...this.headsets.values()].find(({ connections }) =>
      connections.some(({ isChild, transportId }) => !isChild && transportId === link.transportId),
    );
  }

  private lose(headsetId: string): void {
    if (!this.headsets.has(headsetId)) return;
    // The mark stays until the device is released; a request that succeeds later does not clear
    // it.
    this.lost.add(headsetId);
    this.publishList();
  }

  /** All headsets while it rings, then only the one in use. */
  private async updateLocks(): Promise<void> {
    // Works on a copy of the ids, as headsets may come and go during the awaits; setLock passes
    // over one that has gone.
    for (const headsetId of [...this.headsets.keys()]) {
      // While A and B ring, both are locked. Once the ringing has ended and the call is open on A,
      // A keeps its lock and B is freed.
      const isInUse = headsetId === this.activeHeadsetId && (this.isCallOpen || this.listensForOffhook);
      await this.setLock(headsetId, this.isRinging || this.silenced || isInUse);
    }
  }

  /** Never fails: a headset that cannot be had only shows a warning. */
  private setLock(headsetId: string, lock: boolean): Promise<void> {
    return this.locking.invoke(async () => {
      const control = this.headsets.get(headsetId)?.device.deviceCallControl;
      // Checked when its turn comes and not when it was asked for, because an earlier change in
      // the queue may already have done the work.
      if (!control || this.stateOf(headsetId).lock === lock) return;
      const change = async () => (lock ? control.takeCallLock() : void (await control.releaseCallLock()));
      try {
        // Taking the lock answers whether it was granted, and releasing answers undefined, which
        // counts as not locked.
        const locked = !!(await this.watched(headsetId, `lock ${lock} for ${headsetId}`, change));
        this.updateState(headsetId, { lock: locked });
        if (lock) this.markLocked(headsetId, !locked);
      } catch (error) {
        this.around.api.logJabraError(error, headsetId);
        // The lock state is left as it was, so the next request tries again. A lock that gets no
        // answer within the base class's 10 seconds ends here too.
        if (lock) this.markLocked(headsetId, true);
      }
    });
  }

  private markLocked(headsetId: string, byOthers: boolean): void {
    // Publishes only on a change, so repeated failures do not send the same list again.
    if (byOthers === this.lockedByOthers.has(headsetId)) return;
    if (byOthers) this.lockedByOthers.add(headsetId);
    else this.lockedByOthers.delete(headsetId);
    this.publishList();
  }
}
