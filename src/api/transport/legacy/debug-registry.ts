type Values = Readonly<Record<string, unknown>>;

/** The latest value under each name, for whoever watches the requesters at work. */
export class DebugRegistry {
  private values: Values = {};
  private callback?: (values: Values) => void;

  get enabled(): boolean {
    return this.callback !== undefined;
  }

  log(name: string, value: unknown): void {
    if (!this.callback) return;
    this.values = { ...this.values, [name]: value };
    this.callback(this.values);
  }

  registerCallback(callback?: (values: Values) => void): void {
    this.callback = callback;
  }

  enableConsoleLog(): void {
    this.registerCallback((values) => console.log(values));
  }
}
