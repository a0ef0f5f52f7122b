import { Dialog, DialogRef } from '@angular/cdk/dialog';
import { DestroyRef, ElementRef, Injector, inject, type Type } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { TimelineEntry } from '#features/timeline/contract/entries';
import type { DropdownOption } from '#ui/frame/contract/popup';

/** Something that can be done with an entry. */
export interface EntryOption<Action> extends DropdownOption<Action> {
  /** Something is lost by it. */
  readonly danger?: boolean;
  /** What is done from here on has another purpose. */
  readonly apart?: boolean;
}

/** An entry that was touched for long, with all that can be done with it. */
export interface EntrySheet<Action> {
  readonly entry: TimelineEntry;
  /** What draws the entry. */
  readonly view: Type<unknown>;
  readonly options: readonly EntryOption<Action>[];
  /** Whoever was on the other side of a call can be called from here. */
  readonly numberToCall?: string;
  /** Those that are offered at once; without them, nobody can react to the entry. */
  readonly reactions?: readonly string[];
}

export type SheetChoice<Action> = { readonly action: Action } | { readonly reaction: string };

const holdMsecs = 500;
/** No finger rests quite still. */
const slackPixels = 10;

/**
 * Opens a sheet when a finger rests on the component: small buttons beside an entry are for mice. Has to be called while
 * the component is made.
 */
export function offerEntrySheet<Action>(
  describe: () => EntrySheet<Action> | undefined,
  chosen: (choice: SheetChoice<Action>) => void,
): void {
  if (inject(DialogRef, { optional: true })) return; // Stands in a sheet already.
  const injector = inject(Injector);
  const open = async () => {
    const data = describe();
    if (!data) return;
    const { EntryActionOverlayComponent } = await import('./entry-action-overlay.component');
    const dialog = injector.get(Dialog).open<SheetChoice<Action>>(EntryActionOverlayComponent, {
      data,
      injector,
      backdropClass: 'dialog-backdrop',
    });
    const choice = await firstValueFrom(dialog.closed, { defaultValue: undefined });
    if (choice) chosen(choice);
  };
  onHold(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement, () => void open());
}

function onHold(element: HTMLElement, run: () => void): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let start = { x: 0, y: 0 };
  const stop = () => clearTimeout(timer);
  inject(DestroyRef).onDestroy(stop);
  element.addEventListener('pointerdown', ({ pointerType, isPrimary, target, x, y }) => {
    stop();
    const isUsed = (target as Element).closest('input, video');
    if (pointerType !== 'touch' || !isPrimary || isUsed) return;
    start = { x, y };
    timer = setTimeout(() => {
      ignoreRelease();
      run();
    }, holdMsecs);
  });
  element.addEventListener('pointermove', ({ x, y }) => {
    if (Math.hypot(x - start.x, y - start.y) > slackPixels) stop();
  });
  for (const end of ['pointerup', 'pointercancel']) element.addEventListener(end, stop);
  element.addEventListener('contextmenu', (event) => {
    if ((event as PointerEvent).pointerType === 'touch') event.preventDefault();
  });
}

/** Lifting the finger is no click on what has appeared below it. */
function ignoreRelease(): void {
  const ended = new AbortController();
  const options = { capture: true, signal: ended.signal };
  window.addEventListener('click', (event) => event.stopPropagation(), options);
  window.addEventListener('pointerdown', () => ended.abort(), options);
}
