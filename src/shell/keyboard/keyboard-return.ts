import { DestroyRef, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { firstStop } from './first-stop';
import { takesText } from './key-bind';
import { WrittenField } from './written-field';

/** Where cards lie over everything else. */
const notices = '[data-area="PopupImportant"]';

/**
 * A card goes away with its call, and its buttons change with it. Then the keyboard goes on at the card, or after a
 * click and at its end, where it was before.
 */
export function bringKeyboardBack(): void {
  const written = inject(WrittenField);
  let before: HTMLElement | undefined;
  let here: { readonly card: Element | null; readonly visited: readonly HTMLElement[] } | undefined;
  const follow = ({ target }: Event) => {
    if (!(target instanceof HTMLElement)) return;
    if (!target.closest(notices)) {
      [before, here] = [target, undefined];
      return;
    }
    const card = target.matches(':focus-visible') ? target.closest('[role="group"]') : null;
    here = { card, visited: [target, ...(here?.card === card ? here.visited : [])] };
  };
  const observer = new MutationObserver(() => {
    if (!here || here.visited[0]?.isConnected || document.activeElement !== document.body) return;
    const inCard = here.card?.isConnected
      ? (here.visited.find((element) => element.isConnected) ?? firstStop(here.card))
      : undefined;
    const next = inCard ?? before;
    here = undefined;
    if (written.isLost && takesText(next ?? null)) return;
    // A touched text field would open the keyboard over half the window.
    if (next?.checkVisibility() && !PlatformInfo.isTouch()) next.focus({ preventScroll: true });
  });
  document.addEventListener('focusin', follow);
  observer.observe(document.body, { childList: true, subtree: true });
  inject(DestroyRef).onDestroy(() => {
    document.removeEventListener('focusin', follow);
    observer.disconnect();
  });
}
