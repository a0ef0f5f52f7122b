import { DestroyRef, inject, type Signal, signal } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';
import { FocusHelper } from '#ui/frame/shared/focus-helper';

/** In pixels. */
const gap = 8;

/** What a column over the window leaves free above or below its content, so that one sees the field in which one types. */
export function besideField(
  column: () => HTMLElement,
): Signal<{ readonly above?: number; readonly below?: number }> {
  const free = signal({});
  let field: HTMLElement | undefined;
  const look = () => {
    const [from, box] = [column().getBoundingClientRect(), field?.getBoundingClientRect() ?? new DOMRect()];
    const isBeside = box.right <= from.left || box.left >= from.right;
    const [above, below] = [box.top - gap - from.top, from.bottom - gap - box.bottom];
    const covers = !isBeside && box.bottom > from.top && box.top < from.bottom;
    free.set(!covers ? {} : above > below ? { below: from.height - above } : { above: from.height - below });
  };
  const growth = new ResizeObserver(look);
  const follow = ({ target }: { readonly target: EventTarget | null }) => {
    // Nothing moves away from whoever writes in it.
    if (column().contains(target as Node)) return;
    growth.disconnect();
    field = FocusHelper.isTextField(target) ? target : undefined;
    if (field) growth.observe(field);
    look();
  };
  const listening = new AbortController();
  document.addEventListener('focusin', follow, { capture: true, signal: listening.signal });
  const remove = inject(LayoutManager).onAfterLayout.on(look);
  // The cards come with the first call or message, while somebody types.
  queueMicrotask(() => follow({ target: document.activeElement }));
  inject(DestroyRef).onDestroy(() => {
    listening.abort();
    growth.disconnect();
    remove();
  });
  return free;
}
