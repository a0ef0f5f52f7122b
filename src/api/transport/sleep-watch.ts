const longestPause = 7500;

/** Notices that the machine slept: its regular checks then come much too late. */
export class SleepWatch {
  private lastCheck: number;

  constructor(public lastWake: number) {
    this.lastCheck = lastWake;
  }

  /** The checks begin again, after a time in which nobody needed them. */
  begin(now: number): void {
    this.lastCheck = now;
  }

  check(now: number): void {
    if (now - this.lastCheck >= longestPause) this.lastWake = now;
    this.lastCheck = now;
  }
}
