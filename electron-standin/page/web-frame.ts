export class WebFrame {
  private factor = 1;

  getZoomFactor(): number {
    return this.factor;
  }

  setZoomFactor(factor: number): void {
    this.factor = factor;
    document.documentElement.style.setProperty('zoom', String(factor));
  }

  getZoomLevel(): number {
    return Math.log(this.factor) / Math.log(1.2);
  }

  setZoomLevel(level: number): void {
    this.setZoomFactor(1.2 ** level);
  }
}
