import { screen } from 'electron';
import type { Displays } from './placement';

/** As they are now: people plug screens in and out. */
export function currentDisplays(): Displays {
  const primary = screen.getPrimaryDisplay();
  return [primary, ...screen.getAllDisplays().filter(({ id }) => id !== primary.id)];
}
