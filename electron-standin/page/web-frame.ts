/**
 * Keeps the zoom factor and passes changes on; the level is its logarithm to base 1.2, so level 2
 * means 1.44.
 */
export class WebFrame {
  private factor = 1;

  constructor(private readonly zoom: (factor: number) => void) {}

  getZoomFactor(): number {
    return this.factor;
  }

  setZoomFactor(factor: number): void {
    this.factor = factor;
    this.zoom(factor);
  }

  getZoomLevel(): number {
    return Math.log(this.factor) / Math.log(1.2);
  }

  setZoomLevel(level: number): void {
    this.setZoomFactor(1.2 ** level);
  }
}
