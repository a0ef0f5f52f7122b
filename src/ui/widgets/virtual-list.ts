import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  contentChild,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  input,
  signal,
  TemplateRef,
} from '@angular/core';
import { keepPlaces } from './aim';
import { rem } from './media';

export interface VirtualRow {
  /** The same row keeps its elements, and with them the keyboard. */
  readonly key: string | number;
  /** In rem, the space to the next row included. */
  readonly height: number;
}

interface Place<Row> {
  readonly row: Row;
  readonly top: number;
}

/** How far beyond the edges rows are drawn, in pixels: enough for the arrow keys to find the next one. */
const margin = 400;
/** So many pixels further, new rows are drawn: more at once would make quick scrolling stutter. */
const step = 100;
/** Where nothing can be measured, such as in a page that is not shown yet. */
const usualHeight = 800;

/** Draws of a long list only what can be seen; its rows know their heights, unlike those of a timeline. Its template gets each row: `<ng-template let-row>`. */
@Component({
  selector: 'ui-virtual-list',
  imports: [NgTemplateOutlet],
  host: { '[style.height.rem]': 'layout().height' },
  template: `
    @for (place of shown(); track place.row.key) {
      <div [style.top.rem]="place.top" [style.height.rem]="place.row.height">
        <ng-container [ngTemplateOutlet]="view()" [ngTemplateOutletContext]="{ $implicit: place.row }" />
      </div>
    }
  `,
  styles: `
    :host { display: block; position: relative; }
    div { position: absolute; inset-inline: 0; }
  `,
})
export class VirtualListComponent<Row extends VirtualRow> {
  readonly rows = input.required<readonly Row[]>();
  /** What the list scrolls in. */
  readonly scroller = input.required<HTMLElement>();
  /** Without its descendants: every condition inside a row counts as a template, too. */
  protected readonly view = contentChild.required<TemplateRef<{ $implicit: Row }>>(TemplateRef, {
    descendants: false,
  });

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** In rem, from the top of the list. */
  private readonly visible = signal(
    { from: 0, to: usualHeight },
    { equal: (a, b) => a.from === b.from && a.to === b.to },
  );

  private readonly kept = keepPlaces(
    () => this.rows(),
    ({ key }) => key,
    { newcomers: 'later' },
  );
  protected readonly layout = computed(() => {
    let height = 0;
    const bottoms = this.kept().map((row) => (height += row.height));
    return { bottoms, height };
  });
  protected readonly shown = computed(() => {
    const { bottoms } = this.layout();
    const { from, to } = this.visible();
    const first = firstAfter(bottoms, from);
    const rows = this.kept().slice(first, firstAfter(bottoms, to) + 1);
    return rows.map((row, at): Place<Row> => ({ row, top: bottoms[first + at - 1] ?? 0 }));
  });

  constructor() {
    const measure = () => this.measure();
    const resized = new ResizeObserver(measure);
    effect((onCleanup) => {
      const scroller = this.scroller();
      scroller.addEventListener('scroll', measure, { passive: true });
      resized.observe(scroller);
      measure();
      onCleanup(() => {
        scroller.removeEventListener('scroll', measure);
        resized.unobserve(scroller);
      });
    });
    inject(DestroyRef).onDestroy(() => resized.disconnect());
  }

  private measure(): void {
    const scroller = this.scroller();
    const above = scroller.getBoundingClientRect().top - this.host.getBoundingClientRect().top;
    const height = scroller.clientHeight || usualHeight;
    const rounded = (pixels: number) => Math.round(pixels / step) * step;
    const inRem = (pixels: number) => rounded(pixels) / rem();
    this.visible.set({ from: inRem(above - margin), to: inRem(above + height + margin) });
  }
}

/** The first row that ends below a line. */
function firstAfter(bottoms: readonly number[], line: number): number {
  let [low, high] = [0, bottoms.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (bottoms[middle]! <= line) low = middle + 1;
    else high = middle;
  }
  return low;
}
