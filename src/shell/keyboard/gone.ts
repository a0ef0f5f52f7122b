import { PlatformInfo } from '#foundation/contract/client';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { firstStop } from './first-stop';

const { getFocusableElements, isTextField } = FocusHelper;

const remembered = 20;
const calls = '[data-call]';
const homes = '[data-app-id], [data-area]';
const notices = '[data-area="PopupImportant"]';

/** Who has clicked a button of a call goes on where they were before it. */
const reachedByKey = new WeakSet<Element>();

type Records = readonly MutationRecord[];

/** Where something was: in what is still there, and behind what. */
interface Place {
  readonly parent: Element;
  readonly before: Node | null;
}

/** When what has the keyboard goes away, or is moved or switched off for a moment, the keyboard goes on close to it. */
export function followGone(keyboard: { readonly isLost: boolean }, signal: AbortSignal): void {
  /** The latest first. */
  let visited: readonly HTMLElement[] = [];
  const follow = ({ target }: Event) => {
    if (!(target instanceof HTMLElement)) return;
    if (target.matches(':focus-visible')) reachedByKey.add(target);
    else reachedByKey.delete(target);
    const others = visited.filter((element) => element !== target && element.isConnected);
    visited = [target, ...others].slice(0, remembered);
  };
  const lead = (records: Records) => {
    const [gone, ...others] = visited;
    // A touched text field would open the keyboard over half the window.
    if (!gone || document.activeElement !== document.body || PlatformInfo.isTouch()) return;
    const isConcerned = records.some(
      ({ removedNodes, target, type }) =>
        (type === 'attributes' && target === gone) || [...removedNodes].some((node) => node.contains(gone)),
    );
    if (!isConcerned) return;
    if (gone.isConnected) gone.focus({ preventScroll: true });
    else successorOf(gone, others, records, keyboard.isLost)?.focus({ preventScroll: true });
  };
  const observer = new MutationObserver(lead);
  window.addEventListener('focusin', follow, { signal, capture: true });
  observer.observe(document, { attributeFilter: ['disabled'], childList: true, subtree: true });
  signal.addEventListener('abort', () => observer.disconnect());
}

function successorOf(
  gone: Element,
  visited: readonly HTMLElement[],
  records: Records,
  isLost: boolean,
): HTMLElement | undefined {
  const place = placeOf(gone, records);
  if (!place) return undefined;
  const mayTake = (element: HTMLElement) =>
    element.isConnected && element.checkVisibility() && !(isLost && isTextField(element));
  const before = visited.filter(mayTake);
  const inCall = gone.closest<HTMLElement>(calls) ?? place.parent.closest<HTMLElement>(calls);
  // It may stand elsewhere by now, such as on its card in place of the line.
  const call = inCall && shownCall(inCall.dataset.call);
  const home = call ?? place.parent.closest(homes);
  // Whoever has finished with a call or a notice goes on where they were before.
  if ((inCall && !call) || home?.matches(notices)) return before.find((element) => !element.closest(notices));
  const first = call ? firstStop(call) : undefined;
  // Whoever presses once too often ends or deletes nothing.
  const beside = besideOf(place, (element) => mayTake(element) && !element.matches('.tone-danger'));
  const isNew = (element: Element | undefined) =>
    !!element && records.some(({ addedNodes }) => [...addedNodes].some((node) => node.contains(element)));
  // In a call, what has closed was opened by one of its buttons.
  const opener = call && before.find((element) => call.contains(element) && reachedByKey.has(element));
  const outside = call && isTextField(gone) ? before.find((element) => !call.contains(element)) : undefined;
  return [first, beside].find(isNew) ?? opener ?? outside ?? first ?? beside ?? before[0];
}

const shownCall = (id = '') =>
  [...document.querySelectorAll<HTMLElement>(`[data-call="${CSS.escape(id)}"]`)].find((call) =>
    call.checkVisibility(),
  );

function placeOf(gone: Node, records: Records): Place | undefined {
  const removal = (node: Node) =>
    records.findLast(({ removedNodes }) => [...removedNodes].some((one) => one.contains(node)));
  const record = removal(gone);
  if (!record) return undefined;
  if (!record.target.isConnected) return placeOf(record.target, records);
  let before = record.previousSibling;
  while (before && !before.isConnected) before = removal(before)?.previousSibling ?? null;
  return { parent: record.target as Element, before };
}

/** The control closest to a place: the next one, else the last before it. */
function besideOf(
  { parent, before }: Place,
  mayTake: (element: HTMLElement) => boolean,
): HTMLElement | undefined {
  const isBehind = (element: Node) =>
    before
      ? before.compareDocumentPosition(element) === Node.DOCUMENT_POSITION_FOLLOWING
      : parent.contains(element);
  for (
    let around: Element | null = parent;
    around && around !== document.body;
    around = around.parentElement
  ) {
    const controls = (getFocusableElements(around) as readonly HTMLElement[]).filter(mayTake);
    const found = controls.find(isBehind) ?? controls.at(-1);
    if (found) return found;
  }
  return undefined;
}
