import type { StorageService } from '#foundation/contract/storage';
import type { PageZoom } from '#foundation/contract/windows';
import { ZoomService } from '#ui/frame/contract/zoom';
import { deviceSetting } from './device-setting';

const steps = [50, 67, 75, 80, 90, 100, 110, 125, 150, 175, 200];
const usual = 100;

const nearest = (factor: number) =>
  steps.reduce((best, step) => (Math.abs(step - factor) < Math.abs(best - factor) ? step : best), usual);

export class ZoomServiceImpl extends ZoomService {
  readonly supported: boolean;
  readonly zoomFactor;

  constructor(storage: StorageService, page?: Pick<PageZoom, 'setZoomFactor'>) {
    super();
    this.supported = !!page;
    this.zoomFactor = deviceSetting(storage, 'zoomFactor', (text) => nearest(Number(text) || usual));
    this.zoomFactor.on((factor) => page?.setZoomFactor(factor / 100));
  }

  canIncrease(): boolean {
    return this.stepBy(1) !== undefined;
  }

  canDecrease(): boolean {
    return this.stepBy(-1) !== undefined;
  }

  zoomIncrease(): void {
    this.zoomTo(this.stepBy(1));
  }

  zoomDecrease(): void {
    this.zoomTo(this.stepBy(-1));
  }

  zoomReset(): void {
    this.zoomTo(usual);
  }

  zoomTo(factor: number | undefined): void {
    if (this.supported && factor) void this.zoomFactor.set(nearest(factor));
  }

  private stepBy(by: 1 | -1): number | undefined {
    return steps[steps.indexOf(this.zoomFactor.value ?? usual) + by];
  }
}
