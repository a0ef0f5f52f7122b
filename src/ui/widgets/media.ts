import { DestroyRef, inject, type Signal, signal } from '@angular/core';

/** Whether a media query holds, for what a style sheet cannot decide. */
export function mediaSignal(query: string): Signal<boolean> {
  const media = matchMedia(query);
  const matches = signal(media.matches);
  const update = () => matches.set(media.matches);
  media.addEventListener('change', update);
  inject(DestroyRef).onDestroy(() => media.removeEventListener('change', update));
  return matches.asReadonly();
}

/** In pixels, as large as the user wants texts. */
export const rem = () => Number.parseFloat(getComputedStyle(document.documentElement).fontSize) || 16;
