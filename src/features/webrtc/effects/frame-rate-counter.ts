const remembered = 120;

/** How many pictures a second come out of a filter. */
export class FrameRateCounter {
  fps = 0;
  /** Milliseconds between the last two pictures. */
  delay = 0;
  private times: readonly number[] = [];

  step(now = performance.now()): void {
    const last = this.times.at(-1);
    if (last !== undefined) this.delay = Math.round(now - last);
    this.times = [...this.times, now].slice(-remembered);
    this.fps = this.times.filter((time) => now - time <= 1000).length;
  }
}
