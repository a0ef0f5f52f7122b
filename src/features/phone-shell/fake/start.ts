import { FakeShell } from './fake-shell';

declare global {
  /** Plays the phone around this page. */
  var fakeShell: FakeShell;
}

// Runs before anything else on the page, as the scripts of a shell do.
globalThis.fakeShell = new FakeShell(globalThis);
