/** Whose call rings, and where; users give some callers and lines a tone of their own. */
export interface RingToneInfo {
  readonly callerContactId?: number;
  readonly callerInternal: boolean;
  readonly callerVip: boolean;
  readonly ringingDeviceIds: readonly (number | string)[];
  readonly ringingRouteId?: number | string;
}

/** Lets calls be heard before they are answered. */
export abstract class AudioNotificationService {
  /** For calls that ring at the user's other devices. */
  abstract playRingTonePhone(calls: readonly RingToneInfo[]): void;
  abstract stopRingTonePhone(): void;
  /** For calls that can be answered here. */
  abstract playRingToneWebRtc(calls: readonly RingToneInfo[]): void;
  abstract stopRingToneWebRtc(): void;
  /** Nobody wants a loud tone while talking. */
  abstract setCallOpen(open: boolean): void;
}
