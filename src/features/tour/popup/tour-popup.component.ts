import { DIALOG_DATA, Dialog, DialogRef } from '@angular/cdk/dialog';
import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { type ConnectedPosition, createFlexibleConnectedPositionStrategy } from '@angular/cdk/overlay';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  Injector,
  inject,
  viewChild,
} from '@angular/core';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { RunningTour } from '../running-tour';
import type { TourStep } from '../steps/step';

/** The box's largest width in the style sheet leaves it free at both sides. */
const gap = 12;
const places = {
  Above: { originX: 'center', originY: 'top', overlayX: 'center', overlayY: 'bottom', offsetY: -gap },
  Below: { originX: 'center', originY: 'bottom', overlayX: 'center', overlayY: 'top', offsetY: gap },
  Right: { originX: 'end', originY: 'center', overlayX: 'start', overlayY: 'center', offsetX: gap },
  Left: { originX: 'start', originY: 'center', overlayX: 'end', overlayY: 'center', offsetX: -gap },
  Across: { originX: 'center', originY: 'center', overlayX: 'center', overlayY: 'center' },
} satisfies Record<string, ConnectedPosition>;
/** In line with the left or the right edge, where the middle has no room. */
const atEdges = (place: ConnectedPosition): ConnectedPosition[] => [
  place,
  { ...place, originX: 'start', overlayX: 'start' },
  { ...place, originX: 'end', overlayX: 'end' },
];
const anySide = [
  ...atEdges(places.Below),
  ...atEdges(places.Above),
  places.Right,
  places.Left,
  places.Across,
];

/** A box that goes from one part of the window to the next and says what each is good for. */
@Component({
  selector: 'tour-popup',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TooltipDirective, TranslatePipe],
  host: { class: 'dialog' },
  templateUrl: './tour-popup.component.html',
  styleUrl: './tour-popup.component.css',
})
class TourPopupComponent {
  protected readonly tour = inject<RunningTour>(DIALOG_DATA);
  private readonly dialog = inject(DialogRef);
  private readonly injector = inject(Injector);
  private readonly forward = viewChild.required<ElementRef<HTMLElement>>('forward');

  protected readonly index = computed(() => this.tour.shown()?.index ?? 0);
  protected readonly step = computed(() => this.tour.steps[this.index()]!);
  protected readonly lines = computed(() => {
    const situation = this.tour.situation();
    return this.step().lines.filter(({ when = [] }) => when.every((circumstance) => situation[circumstance]));
  });
  protected readonly count = this.tour.steps.length;
  protected readonly isLast = computed(() => this.index() === this.count - 1);
  protected readonly previousSteps = computed(() => this.tour.steps.slice(0, this.index() + 1));
  protected readonly nextSteps = computed(() => this.tour.steps.slice(this.index()));

  constructor() {
    this.listenToKeys(inject(DestroyRef));
    afterRenderEffect(() => {
      this.place();
      // An app that comes up takes the keyboard right after the layout.
      queueMicrotask(() => this.takeKeyboard());
    });
  }

  protected jumpTo(step: TourStep): void {
    void this.tour.proceed(this.tour.steps.indexOf(step) - this.index());
  }

  private takeKeyboard(): void {
    const { overlayElement } = this.dialog.overlayRef;
    const focused = document.activeElement;
    if (!overlayElement?.contains(focused) && !isInMenu(focused)) this.forward().nativeElement.focus();
  }

  private place(): void {
    const element = this.tour.shown()?.element;
    const { position } = this.step();
    const { overlayRef } = this.dialog;
    // On something small it would hide what it speaks of.
    const covers = element && element.offsetHeight < 2 * overlayRef.overlayElement.offsetHeight;
    const free = !position || (position === 'Across' && covers);
    overlayRef.updatePositionStrategy(
      createFlexibleConnectedPositionStrategy(this.injector, element ?? middleOfWindow())
        .withPositions(element && free ? anySide : [places[position ?? 'Across']])
        .withFlexibleDimensions(false)
        .withViewportMargin(gap),
    );
  }

  /** Before anybody else: what is shown has keys of its own, such as Escape for a popup. */
  private listenToKeys(ends: DestroyRef): void {
    const actions: Readonly<Record<string, () => void>> = {
      ArrowLeft: () => void this.tour.proceed(-1),
      ArrowRight: () => void this.tour.proceed(1),
      Escape: () => this.tour.stop(),
    };
    const listening = new AbortController();
    ends.onDestroy(() => listening.abort());
    let pressed = '';
    for (const type of ['keydown', 'keyup'] as const) {
      const press = (event: KeyboardEvent) => {
        const action = actions[event.key];
        // The list of steps has the same keys; letting go of one that closed it must not end the tour.
        if (!action || isInMenu(event.target)) return;
        event.preventDefault();
        event.stopImmediatePropagation();
        if (type === 'keydown') pressed = event.key;
        else if (pressed === event.key) action();
        if (type === 'keyup') pressed = '';
      };
      addEventListener(type, press, { capture: true, signal: listening.signal });
    }
  }
}

/** Answers how to close it. */
export function openTourPopup(tour: RunningTour, injector: Injector): () => void {
  const dialog = injector.get(Dialog).open(TourPopupComponent, {
    injector,
    data: tour,
    ariaLabelledBy: 'tour-title',
    autoFocus: '.btn-solid',
    backdropClass: 'cdk-overlay-transparent-backdrop',
    // A tap beside it, or on what it points at, must not end it.
    disableClose: true,
  });
  return () => dialog.close();
}

const isInMenu = (target: EventTarget | null) => target instanceof Element && !!target.closest('[role=menu]');

const middleOfWindow = () => ({ x: innerWidth / 2, y: innerHeight / 2 });
