import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { isLetter, isPrintable } from './key-bind';

const { isTextField } = FocusHelper;

/** What has opened may still have to be drawn. */
const framesToDraw = 5;
/** They belong to the words before them, and would otherwise press what still has the keyboard. */
const writingKeys: ReadonlySet<string> = new Set(['Enter', 'Backspace']);

/** Half a sentence that one comes back to goes on with a blank, and the arrow up corrects the last message. */
const firstKeys: ReadonlySet<string> = new Set([' ', 'ArrowUp']);

interface Coming {
  openings: number;
  /** The keys have waited before, and have asked for a field themselves since. */
  readonly isSecond: boolean;
  readonly keys: KeyboardEvent[];
}

/** Keeps what is typed before its field is there, and types it once more then. */
export class EarlyKeys {
  private coming: Coming | undefined;
  private typesAgain = false;

  waitFor(opening: Promise<unknown>): void {
    this.coming ??= { openings: 0, isSecond: this.typesAgain, keys: [] };
    const { coming } = this;
    coming.openings += 1;
    const done = (opened?: unknown) => {
      coming.openings -= 1;
      if (opened === false && this.coming === coming) this.drop();
      else this.handOver(coming);
    };
    opening.then(done, () => done());
  }

  /** Somebody has turned to something else. What they wrote stays where they see it, and is sent to nobody. */
  drop(): void {
    const { keys = [] } = this.coming ?? {};
    this.coming = undefined;
    if (isTextField(document.activeElement)) typeAgain(keys.filter(({ key }) => key !== 'Enter'));
  }

  /** Whether the key waits. */
  keep(event: KeyboardEvent): boolean {
    const { coming } = this;
    if (!coming) return false;
    const isText =
      isLetter(event) || firstKeys.has(event.key) || (coming.keys.length > 0 && writingKeys.has(event.key));
    if (isText) {
      event.preventDefault();
      event.stopImmediatePropagation();
      coming.keys.push(event);
    } else if (event.key === 'Escape' || event.key === 'Tab') this.drop();
    return isText;
  }

  private handOver(coming: Coming, frames = framesToDraw): void {
    if (this.coming !== coming || coming.openings) return;
    if (frames) {
      requestAnimationFrame(() => this.handOver(coming, frames - 1));
      return;
    }
    this.coming = undefined;
    // They would ask for ever, as where a part of the application can't be loaded.
    if (coming.isSecond && !isTextField(document.activeElement)) return;
    this.typesAgain = true;
    typeAgain(coming.keys);
    this.typesAgain = false;
  }
}

function typeAgain(keys: readonly KeyboardEvent[]): void {
  // Only letters lead to a field when none has opened.
  let blanks = '';
  for (const { key, shiftKey } of keys) {
    const event = new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true });
    (document.activeElement ?? document.body).dispatchEvent(event);
    if (event.defaultPrevented) continue;
    if (!isTextField(document.activeElement)) blanks += key === ' ' ? key : '';
    else if (isPrintable(event)) {
      document.execCommand('insertText', false, blanks + key);
      blanks = '';
    } else if (key === 'Backspace') document.execCommand('delete');
    else if (key === 'Enter' && document.activeElement instanceof HTMLInputElement)
      document.activeElement.form?.requestSubmit();
  }
}
