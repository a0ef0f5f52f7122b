import type { IDataEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, oneWay } from '#foundation/contract/messaging';
import type { HeadsetState } from '#host/contract/headsets';

/** Lets people phone with the buttons of their headset, and the headset show what the calls do. */
export abstract class HeadsetControlService {
  /** What the headset in use shows. */
  abstract readonly lastHeadsetControlState: IDataEvent<HeadsetState>;
  /** False when its microphone and speaker are not there. */
  abstract chooseHeadset(headsetId: string): Promise<boolean>;

  /** While a number is about to be dialled, taking the headset off the hook dials it. */
  abstract registerCallOpenTriggerId(triggerId: string, callNumber: string): void;
  abstract unregisterCallOpenTriggerId(triggerId: string): void;
}

export const headsetControlDescription = describeService(HeadsetControlService, 'headsetControl', {
  lastHeadsetControlState: dataEvent(),
  chooseHeadset: call(),
  registerCallOpenTriggerId: oneWay(),
  unregisterCallOpenTriggerId: oneWay(),
});
