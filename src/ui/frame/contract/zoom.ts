import type { IDataEvent } from '#foundation/contract/events';

/** How large everything is drawn, in all windows of this device. Browsers do it by themselves. */
export abstract class ZoomService {
  abstract readonly supported: boolean;
  /** In percent. */
  abstract readonly zoomFactor: IDataEvent<number>;
  abstract canIncrease(): boolean;
  abstract canDecrease(): boolean;
  abstract zoomIncrease(): void;
  abstract zoomDecrease(): void;
  abstract zoomReset(): void;
  /** To the nearest step. */
  abstract zoomTo(factor: number): void;
}
