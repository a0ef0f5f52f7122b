import { DataEventDispatcher, EventDispatcher, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import {
  type DriverName,
  type HeadsetAction,
  HeadsetIntegrationService,
  type HeadsetList,
  type HeadsetState,
  type HeadsetWarning,
  type MediaDevice,
} from '../../contract/headsets';

const log = getLogger('HeadsetIntegrationService');

/** A driver that has not answered by now is left behind, so that the call goes on. */
const answerMsecs = 12_000;

/** Drivers that hold devices or timers let them go at the end. */
export type HeadsetDriverService = HeadsetIntegrationService & { destroy?(): Promise<void> | void };

type ById = { readonly headsetId: string };
const byHeadsetId = (a: ById, b: ById) => a.headsetId.localeCompare(b.headsetId);

/** Makes one of all drivers, in whichever order they come. */
export class HeadsetIntegrationImpl extends HeadsetIntegrationService {
  readonly headsetList = new DataEventDispatcher<HeadsetList>();
  readonly headsetStates = new DataEventDispatcher<readonly HeadsetState[]>();
  readonly headsetWarnings = new DataEventDispatcher<readonly HeadsetWarning[]>();
  readonly onHeadsetState = new EventDispatcher<HeadsetState>();
  readonly onHeadsetAction = new EventDispatcher<HeadsetAction>();

  private readonly drivers = new Map<DriverName, HeadsetDriverService>();
  private readonly lists = new Map<DriverName, HeadsetList>();
  private readonly states = new Map<DriverName, readonly HeadsetState[]>();
  private readonly removers = new Map<DriverName, readonly Remover[]>();
  private mediaDevices?: readonly [inputs: readonly MediaDevice[], outputs: readonly MediaDevice[]];
  private activeHeadsetId?: string;
  private ended = false;

  /** An absent driver is one that could not start. */
  registerDriver(name: DriverName, driver: HeadsetDriverService | undefined): void {
    if (!driver) {
      log.w(`trying to register ${name} without driver`)();
      return;
    }
    if (this.ended) void driver.destroy?.();
    if (this.ended || this.drivers.has(name)) return;
    this.drivers.set(name, driver);
    this.removers.set(name, [
      driver.headsetList.on((list) => {
        this.lists.set(name, list);
        this.publishList();
      }),
      driver.headsetStates.on((states) => {
        this.states.set(name, states);
        this.publishStates();
      }),
      driver.headsetWarnings.on((warnings) => this.headsetWarnings.triggerIfChanged(warnings)),
      driver.onHeadsetState.on((state) => this.onHeadsetState.trigger(state)),
      driver.onHeadsetAction.on((action) => {
        log.i(`${action.headsetActionType} action received from ${action.headsetId}`)();
        this.onHeadsetAction.trigger(action);
      }),
    ]);
    this.tellWhatItMissed(driver);
  }

  /** One that has crashed takes its headsets along. */
  removeDriver(name: DriverName): void {
    for (const remove of this.removers.get(name) ?? []) remove();
    for (const known of [this.removers, this.drivers, this.lists, this.states]) known.delete(name);
    this.publishStates();
    this.publishList();
  }

  /** Where no driver can run, nobody need wait for headsets. */
  reportNone(): void {
    this.publishList();
  }

  async updateMediaDevices(
    inputs: readonly MediaDevice[] = [],
    outputs: readonly MediaDevice[] = [],
  ): Promise<void> {
    log.i(`Got ${inputs.length} audioInputDevices and ${outputs.length} audioOutputDevices`)();
    this.mediaDevices = [inputs, outputs];
    await this.tellAll('updateMediaDevices', (driver) => driver.updateMediaDevices(inputs, outputs));
  }

  async allowHeadsetConnection(name: DriverName): Promise<void> {
    await this.tellAll('allowHeadsetConnection', (driver) => driver.allowHeadsetConnection(name));
  }

  async setActiveHeadsetId(headsetId: string | undefined): Promise<void> {
    log.d(`Active headset changes from ${this.activeHeadsetId} to ${headsetId}`)();
    this.activeHeadsetId = headsetId;
    void this.tellAll('setActiveHeadsetId', (driver) => driver.setActiveHeadsetId(headsetId));
  }

  async callOpen(open: boolean): Promise<boolean> {
    return this.tellWithoutWaiting('callOpen', open);
  }

  async listenForOffhook(listen: boolean): Promise<boolean> {
    return this.tellWithoutWaiting('listenForOffhook', listen);
  }

  async ringing(ring: boolean): Promise<boolean> {
    return this.tellWithoutWaiting('ringing', ring);
  }

  async silencedRinging(ring: boolean): Promise<boolean> {
    return this.tellWithoutWaiting('silencedRinging', ring);
  }

  async setMute(mute: boolean): Promise<boolean> {
    return this.tell('setMute', mute);
  }

  async setLocalHold(hold: boolean): Promise<boolean> {
    return this.tell('setLocalHold', hold);
  }

  /** Whoever told them of calls has gone, and tells them of no end. */
  async forgetCalls(): Promise<void> {
    await this.tellAll('forgetCalls', forgetCalls);
  }

  async destroy(): Promise<void> {
    this.ended = true;
    for (const remove of [...this.removers.values()].flat()) remove();
    await this.tellAll('destroy', async (driver) => {
      // Those of other windows still need what the host's drivers know.
      if (!driver.destroy) return;
      await forgetCalls(driver);
      await driver.destroy();
    });
  }

  /** Drivers get ready at any time, and the devices may have been told long before. */
  private tellWhatItMissed(driver: HeadsetIntegrationService): void {
    const { mediaDevices, activeHeadsetId } = this;
    if (mediaDevices) this.ask('updateMediaDevices', () => driver.updateMediaDevices(...mediaDevices));
    if (activeHeadsetId) this.ask('setActiveHeadsetId', () => driver.setActiveHeadsetId(activeHeadsetId));
  }

  private publishStates(): void {
    this.headsetStates.triggerIfChanged([...this.states.values()].flat().sort(byHeadsetId));
  }

  private publishList(): void {
    const lists = [...this.lists.values()];
    this.headsetList.triggerIfChanged({
      firstScanDone: lists.length === this.drivers.size && lists.every(({ firstScanDone }) => firstScanDone),
      scannedDrivers: lists.flatMap((list) => (list.firstScanDone ? list.scannedDrivers : [])),
      headsets: lists.flatMap(({ headsets }) => headsets).sort(byHeadsetId),
    });
  }

  /** One whose microphone or speaker has gone is not listed any more, and still has to hear that something ends. */
  private hasNobody(begins: boolean): boolean {
    return !this.drivers.size || (begins && this.headsetList.value?.headsets.length === 0);
  }

  private tellWithoutWaiting(
    name: 'callOpen' | 'listenForOffhook' | 'ringing' | 'silencedRinging',
    value: boolean,
  ): boolean {
    if (this.hasNobody(value)) return false;
    log.d(name, value)();
    void this.tellAll(name, (driver) => driver[name](value));
    return true;
  }

  private async tell(name: 'setMute' | 'setLocalHold', value: boolean): Promise<boolean> {
    if (this.hasNobody(value)) return false;
    log.d(name, value)();
    await this.tellAll(name, (driver) => driver[name](value));
    return true;
  }

  /** All at once, as each has devices of its own: one that is lost takes nothing from the others or from the call. */
  private async tellAll(
    name: string,
    run: (driver: HeadsetDriverService) => Promise<unknown>,
  ): Promise<void> {
    await Promise.all([...this.drivers.values()].map((driver) => this.ask(name, () => run(driver))));
  }

  private async ask(name: string, run: () => Promise<unknown>): Promise<void> {
    try {
      await PromiseHelper.timeoutPromise(run(), answerMsecs, `No answer to ${name}`);
    } catch (error) {
      log.reason(`A headset driver: ${name}`, error, { logErrorAsWarn: true, logNonErrorAsWarn: true })();
    }
  }
}

async function forgetCalls(driver: HeadsetDriverService): Promise<void> {
  await driver.ringing(false);
  await driver.silencedRinging(false);
  await driver.setMute(false);
  await driver.setLocalHold(false);
  await driver.callOpen(false);
  await driver.listenForOffhook(false);
}
