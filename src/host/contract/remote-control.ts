import type { IDataEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService } from '#foundation/contract/messaging';

export type RemoteControlStatus = 'Supported' | 'Error' | 'NotSupported';

/**
 * Moves the pointer and presses buttons on this computer for somebody else. The host refuses all of it until the window
 * in which the user has agreed calls `grant`, and again as soon as that window has called `revoke` or is gone.
 * Relative positions are fractions of the main screen.
 */
export abstract class RemoteControlService {
  abstract readonly remoteControlSupported: IDataEvent<RemoteControlStatus>;
  abstract getInitError(): Promise<string | undefined>;

  abstract grant(): Promise<void>;
  abstract revoke(): Promise<void>;

  abstract movePixels(horizontalPixels: number, verticalPixels: number): Promise<void>;
  abstract moveToRelative(relativeX: number, relativeY: number): Promise<void>;
  abstract moveToAbsolute(horizontalPixels: number, verticalPixels: number): Promise<void>;
  abstract mouseDown(rightClick?: boolean): Promise<void>;
  abstract mouseDownAt(relativeX: number, relativeY: number, rightClick?: boolean): Promise<void>;
  abstract mouseUp(rightClick?: boolean): Promise<void>;
  abstract mouseUpAt(relativeX: number, relativeY: number, rightClick?: boolean): Promise<void>;
  abstract click(rightClick?: boolean): Promise<void>;
  abstract clickAt(relativeX: number, relativeY: number, rightClick?: boolean): Promise<void>;
  abstract dblclick(): Promise<void>;
  /** For the user's own keys, so it needs no `grant`. Answers whether the keys for copying were pressed. */
  abstract copyText(): Promise<boolean>;
}

export const remoteControlDescription = describeService(RemoteControlService, 'remoteControl', {
  remoteControlSupported: dataEvent(),
  getInitError: call(),
  grant: call(),
  revoke: call(),
  movePixels: call(),
  moveToRelative: call(),
  moveToAbsolute: call(),
  mouseDown: call(),
  mouseDownAt: call(),
  mouseUp: call(),
  mouseUpAt: call(),
  click: call(),
  clickAt: call(),
  dblclick: call(),
  copyText: call(),
});
