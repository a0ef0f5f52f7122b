import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  computed,
  type ElementRef,
  effect,
  inject,
  linkedSignal,
  signal,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { PinchDirective } from '#features/phone-shell/shared/pinch.directive';
import { AppRef } from '#ui/frame/contract/layout';
import { downloadFromUrl } from '#ui/frame/shared/download';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { MediaPreviewSettings } from '../contract/media-preview';

const zoomStep = 1.25;
const zoomLimits = { min: 1, max: 8 };

/** Pictures of a message in the size of the window, to look closely. */
@Component({
  selector: 'media-preview',
  imports: [NgTemplateOutlet, PinchDirective, TooltipDirective, TranslatePipe],
  host: {
    class: 'ink',
    '(keydown.arrowleft)': 'select(index() - 1)',
    '(keydown.arrowright)': 'select(index() + 1)',
    '(keydown.escape)': 'app.close()',
  },
  templateUrl: './media-preview.component.html',
  styleUrl: './media-preview.component.css',
})
export class MediaPreviewComponent {
  protected readonly app = inject<AppRef<MediaPreviewSettings>>(AppRef);
  protected readonly images = computed(() => this.app.appSettings().images);
  protected readonly index = signal(this.app.appSettings().selectedIndex);
  protected readonly image = computed(() => this.images()[this.index()]);
  /** It can't be loaded, or is none. */
  protected readonly broken = linkedSignal({ source: this.image, computation: () => false });
  /** 1 shows the whole picture. */
  protected readonly zoom = signal(1);
  /** As two fingers found it. */
  private zoomBefore = 1;
  private readonly tools = viewChild.required<TemplateRef<unknown>>('tools');
  private readonly container = viewChild<ElementRef<HTMLElement>>('container');
  private readonly picture = viewChild<ElementRef<HTMLElement>>('picture');
  private readonly changes = inject(ChangeDetectorRef);
  private drag?: { readonly x: number; readonly y: number; readonly left: number; readonly top: number };

  constructor() {
    const { windowWidth: width, windowHeight: height } = this.app.viewPortInfo();
    this.app.setLayoutingPreferences({
      sizes: [{ width, height }],
      preferPopupPlacement: ['Centered'],
      disableScroll: true,
      forceDarkMode: true,
    });
    effect(() => this.app.customTitlebarTemplate.set(this.tools()));
  }

  protected select(index: number): void {
    if (!this.images()[index]) return;
    this.index.set(index);
    this.zoom.set(1);
  }

  protected readonly download = (url: string) => downloadFromUrl(url, this.image()?.name);

  protected zoomBy(steps: number, at?: MouseEvent): void {
    this.zoomTo(this.zoom() * zoomStep ** steps, at);
  }

  protected pinch({ mode, scale }: { readonly mode: string; readonly scale: number }): void {
    if (mode === 'Start') this.zoomBefore = this.zoom();
    this.zoomTo(this.zoomBefore * scale);
  }

  /** What lies below the mouse, or in the middle, stays there. */
  private zoomTo(zoom: number, at?: MouseEvent): void {
    const [container, picture] = [this.container()?.nativeElement, this.picture()?.nativeElement];
    const before = picture?.getBoundingClientRect();
    this.zoom.set(Math.min(zoomLimits.max, Math.max(zoomLimits.min, zoom)));
    if (!container || !picture || !before) return;
    this.changes.detectChanges();
    const { left, top, width, height } = container.getBoundingClientRect();
    const { clientX: x, clientY: y } = at ?? { clientX: left + width / 2, clientY: top + height / 2 };
    const after = picture.getBoundingClientRect();
    const grown = after.width / before.width;
    container.scrollLeft += after.left + (x - before.left) * grown - x;
    container.scrollTop += after.top + (y - before.top) * grown - y;
  }

  protected wheel(event: WheelEvent): void {
    event.preventDefault();
    this.zoomBy(event.deltaY < 0 ? 1 : -1, event);
  }

  protected startDrag(event: PointerEvent): void {
    const container = this.container()?.nativeElement;
    if (!container || event.button || this.zoom() <= 1) return;
    event.preventDefault();
    container.setPointerCapture(event.pointerId);
    const { scrollLeft: left, scrollTop: top } = container;
    this.drag = { x: event.clientX, y: event.clientY, left, top };
  }

  protected moveDrag({ clientX, clientY }: PointerEvent): void {
    const container = this.container()?.nativeElement;
    if (!this.drag || !container) return;
    container.scrollLeft = this.drag.left - (clientX - this.drag.x);
    container.scrollTop = this.drag.top - (clientY - this.drag.y);
  }

  protected endDrag(): void {
    this.drag = undefined;
  }
}
