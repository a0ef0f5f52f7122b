/*
 * Leads through the window step by step in a dialog that moves to the element of each step and
 * highlights it. The buttons and keys end in `show`, which opens what a step needs, passes over
 * steps without an element and then sets the `step` signal. That signal drives the texts and,
 * after rendering, the position. Layout changes arrive through `follow`, which places the box
 * again or moves on. When the dialog closes, the clean-up removes the highlight and closes what
 * the tour opened.
 */
import { DialogRef } from '@angular/cdk/dialog';
import { type ConnectedPosition, createFlexibleConnectedPositionStrategy } from '@angular/cdk/overlay';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  Injector,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { getLogger } from '../../../../foundation/contract/logging';
import { TooltipDirective } from '../../../widgets/tooltip';
import { TranslatePipe } from '../../../widgets/translate';
import { openAppsApp } from '../../areas/apps';
import { dialEntry } from '../../areas/bar-contents';
import { type AppRef, LayoutManager } from '../../contract/layout';
import { RightsService } from '../../contract/rights';
import { type InfoPosition, type TourStep, tourSteps } from './steps';

const log = getLogger('SmallTour');

/**
 * In pixels, used both between box and element and as the margin to the edge of the window.
 */
const gap = 10;
/**
 * The origin is a point on the element, the overlay point is the spot of the box laid upon it. For
 * 'Above' the bottom centre of the box meets the top centre of the element and is then moved up by
 * 10.
 */
const positions: Readonly<Record<InfoPosition, ConnectedPosition>> = {
  Above: { originX: 'center', originY: 'top', overlayX: 'center', overlayY: 'bottom', offsetY: -gap },
  Below: { originX: 'center', originY: 'bottom', overlayX: 'center', overlayY: 'top', offsetY: gap },
  Across: { originX: 'center', originY: 'center', overlayX: 'center', overlayY: 'center' },
};

/** A box that goes from one part of the window to the next and says what each is good for. */
@Component({
  selector: 'small-ui-tour',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'dialog' },
  template: `
    <button
      class="btn btn-icon btn-quiet"
      type="button"
      [text-tooltip]="'tour.end' | translate"
      (click)="end()"
    >
      <i class="icon icon-close" aria-hidden="true"></i>
    </button>
    <div class="stack" aria-live="polite">
      @for (text of texts(); track text; let first = $first) {
        @if (first) {
          <h2 class="title" id="small-tour-title">{{ text | translate }}</h2>
        } @else {
          <p>{{ text | translate }}</p>
        }
      }
    </div>
    <div class="dialog-actions">
      @if (!isFirst()) {
        <button class="btn" type="button" (click)="previous()">{{ 'generic.back' | translate }}</button>
      }
      <button #forward class="btn btn-solid" type="button" (click)="isLast() ? end() : next()">
        {{ (isLast() ? 'tour.finish' : 'tour.next') | translate }}
      </button>
    </div>
  `,
  styles: `
    :host { position: relative; width: 20rem; padding: var(--space-4); }
    .btn-icon { position: absolute; inset-block-start: var(--space-2); inset-inline-end: var(--space-2); }
    .title { padding-inline-end: var(--space-6); }
  `,
})
export class SmallTourComponent {
  /**
   * Relies on `tourSteps` holding at least one step.
   */
  protected readonly step = signal<TourStep>(tourSteps[0]!);
  private readonly maySend = inject(RightsService).hasRight('XmppSend');
  protected readonly texts = computed(() => {
    const { texts, chatText } = this.step();
    return chatText && this.maySend ? [...texts, chatText] : texts;
  });
  protected readonly isFirst = computed(() => this.step() === tourSteps[0]);
  protected readonly isLast = computed(() => this.step() === tourSteps.at(-1));

  private readonly layout = inject(LayoutManager);
  private readonly injector = inject(Injector);
  private readonly dialog = inject(DialogRef);
  private readonly forward = viewChild.required<ElementRef<HTMLElement>>('forward');
  /** What the tour has opened to show it. */
  private opened?: { readonly what: TourStep['opens']; readonly app: AppRef | undefined };
  /**
   * True while `show` waits for something to open. Calls that come in meanwhile are dropped, also
   * those from `follow`, so two walks through the steps cannot overlap.
   */
  private moving = false;

  constructor() {
    const ends = inject(DestroyRef);
    ends.onDestroy(this.layout.onAfterLayout.on(() => this.follow()));
    // Tied to destruction rather than to `end`, so it also runs if the dialog is closed in some
    // other way.
    ends.onDestroy(() => {
      this.layout.highlightElement = undefined;
      this.closeOpened();
    });
    this.listenToKeys(ends);
    // A wide window has other bars.
    effect(() => !this.layout.smallLayout() && this.end());
    // Placing has to wait for the rendering, because it measures the height of the box with the
    // texts of the new step in it.
    afterRenderEffect(() => this.place(this.step()));
  }

  protected next(): void {
    void this.show(this.index + 1, 1);
  }

  protected previous(): void {
    void this.show(this.index - 1, -1);
  }

  protected end(): void {
    this.dialog.close();
  }

  private get index(): number {
    return tourSteps.indexOf(untracked(this.step));
  }

  /** This step or the next one that has something to show here; the first and the last one always have. */
  private async show(index: number, direction: 1 | -1): Promise<void> {
    if (this.moving) return;
    this.moving = true;
    let step: TourStep;
    do {
      // The index wraps in both directions. With 8 steps, 8 becomes 0, while -1 stays -1 and `at`
      // takes the last step. The left arrow on the first step thus leads to the last one.
      step = tourSteps.at(index % tourSteps.length)!;
      // A failure to open is logged and does not stop the tour; whether the step can be shown is
      // decided by `isThere` alone.
      await this.openFor(step).catch((error) => log.reason(`Show ${step.name}`, error)());
      index += direction;
    } while (!isThere(step));
    this.moving = false;
    // Set only once the loop has settled, so the box keeps its old text while steps are opened or
    // passed over.
    this.step.set(step);
  }

  private async openFor({ opens }: TourStep): Promise<void> {
    // Neighbouring steps that need the same thing share it as long as it is open. Two steps that
    // need nothing also end here, since `opens` is undefined for both.
    if (this.opened?.what === opens && this.isOpen()) return;
    this.opened?.app?.close();
    const app = opens && (await this.open(opens));
    this.opened = { what: opens, app };
    // Without this wait `isThere` could look for the element before the app has drawn it, and the
    // step would be passed over.
    if (app) await new Promise<void>((resolve) => app.onAfterInitialized(resolve));
  }

  private open(what: NonNullable<TourStep['opens']>): Promise<AppRef | undefined> {
    if (what === 'dial') return this.layout.openApp(dialEntry.area, dialEntry.appId, dialEntry.type);
    // The popup is anchored to the element marked 'TopBarAreaLeft', whereas the dial app goes to
    // the area named by its bar entry.
    return this.layout.openPopup(find('TopBarAreaLeft'), 'tour-open-apps', openAppsApp);
  }

  private closeOpened(): void {
    if (!this.opened?.app) return;
    this.opened.app.close();
    // What it had covered could not take the keyboard back from the dialog.
    untracked(() => this.layout.getAppRefsSortedByFocus())[0]?.focus();
  }

  private isOpen(): boolean {
    const { app } = this.opened ?? {};
    // Compares the reference itself, so an app that was closed, or replaced by another with the
    // same id, counts as gone. If the tour has opened nothing, nothing can have been closed and
    // the answer is true.
    return !app || untracked(() => this.layout.getAppRef(app.appId) === app);
  }

  private follow(): void {
    const step = untracked(this.step);
    // If the element has vanished, the search starts at the same step. Its app is opened again if
    // need be, and only if that does not help does the tour go on to the next one.
    if (isThere(step)) this.place(step);
    else void this.show(this.index, 1);
    // An app that comes up takes the keyboard right after the layout.
    queueMicrotask(() => {
      const { overlayElement } = this.dialog.overlayRef;
      // Focus that is already inside the box is left where it is, so someone on the back button is
      // not moved to the other one.
      if (!overlayElement?.contains(document.activeElement)) this.forward().nativeElement.focus();
    });
  }

  private place(step: TourStep): void {
    const element = find(step.name);
    const { overlayRef } = this.dialog;
    // A box 200 high on an 'Across' element of 300 is moved below it, or above if it does not fit
    // there, because 300 is less than twice 200. On an element of 500 it stays in the centre.
    const across = step.position === 'Across';
    // On something small it would hide what it speaks of.
    const beside = across && element && element.offsetHeight < 2 * overlayRef.overlayElement.offsetHeight;
    // For a step without an element this sets undefined, which also takes the highlight off the
    // previous one.
    this.layout.highlightElement = element;
    overlayRef.updatePositionStrategy(
      createFlexibleConnectedPositionStrategy(this.injector, element ?? middleOfWindow())
        .withPositions(beside ? [positions.Below, positions.Above] : [positions[step.position]])
        .withFlexibleDimensions(false)
        .withViewportMargin(gap),
    );
  }

  /** Before anybody else: what is shown has keys of its own, such as Escape for a popup. */
  private listenToKeys(ends: DestroyRef): void {
    const actions: Readonly<Record<string, () => void>> = {
      ArrowLeft: () => this.previous(),
      ArrowRight: () => this.next(),
      Escape: () => this.end(),
    };
    // A single abort removes both listeners added below.
    const listening = new AbortController();
    ends.onDestroy(() => listening.abort());
    for (const type of ['keydown', 'keyup'] as const) {
      // Both events of a handled key are withheld from the rest of the page, but only the release
      // acts. Holding an arrow key repeats `keydown`, and so does not race through the steps.
      const press = (event: KeyboardEvent) => {
        const action = actions[event.key];
        if (!action) return;
        event.preventDefault();
        event.stopImmediatePropagation();
        if (type === 'keyup') action();
      };
      addEventListener(type, press, { capture: true, signal: listening.signal });
    }
  }
}

/**
 * The name stands unquoted in the selector, so it must be a valid CSS identifier. The null of
 * `querySelector` is turned into undefined, as the callers expect.
 */
const find = (name: string) =>
  document.querySelector<HTMLElement>(`[small-ui-tour-step=${name}]`) ?? undefined;

/** The tour begins and ends with the whole window. */
const isThere = ({ name }: TourStep) => name === 'Intro' || name === 'Outro' || !!find(name);

/**
 * Calculated on each call, so a resized window gives a new centre the next time the box is placed.
 */
const middleOfWindow = () => ({ x: innerWidth / 2, y: innerHeight / 2 });
