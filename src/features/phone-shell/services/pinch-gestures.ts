import { IdGenerator } from '#foundation/contract/formats';
import type { AppBridge, PinchArea, PinchGesture } from '../bridge/app-bridge';

export type PinchEvent = Omit<PinchGesture, 'areaIds'>;
type Area = PinchArea['area'] & { readonly zindex: number };

/** One part of the page where two fingers change the size of what is there. */
class PinchDetector {
  readonly id = IdGenerator.createUuid();
  private current: Area = { x: 0, y: 0, width: 0, height: 0, zindex: 0 };

  constructor(
    readonly onPinch: (event: PinchEvent) => void,
    readonly destroy: (detector: PinchDetector) => void,
    private readonly onMove: () => void,
  ) {}

  get area(): Area {
    return this.current;
  }

  set area(area: Area) {
    this.current = area;
    this.onMove();
  }
}

/** Pages in phones get no gestures with two fingers, so the shell looks out for them. */
export class NativePinchGestureService {
  private readonly detectors = new Map<string, PinchDetector>();

  constructor(private readonly app: Pick<AppBridge, 'setAcceptedPinchGestures' | 'onPinchGesture'>) {
    app.onPinchGesture.on(({ areaIds, ...event }) => {
      for (const id of areaIds) this.detectors.get(id)?.onPinch(event);
    });
  }

  newPinchGestureDetector(onPinch: (event: PinchEvent) => void): PinchDetector {
    const detector = new PinchDetector(
      onPinch,
      ({ id }) => {
        if (this.detectors.delete(id)) this.sendAreas();
      },
      () => this.sendAreas(),
    );
    this.detectors.set(detector.id, detector);
    this.sendAreas();
    return detector;
  }

  /** Always all of them, so that the shell has nothing to keep in order. */
  private sendAreas(): void {
    this.app.setAcceptedPinchGestures({
      areas: Array.from(this.detectors.values(), ({ id: areaId, area: { zindex, ...area } }) => ({
        areaId,
        zindex,
        area,
      })),
    });
  }
}
