import { Component, computed, signal } from '@angular/core';
import {
  tileStyle,
  type VideoLayoutMethod,
  videoLayoutRequest,
  videoLayouts,
} from '#features/calls/contract/tiles';
import { nameTestApp } from './name-test-app';

interface LayoutTestSettings {
  readonly method: VideoLayoutMethod;
  readonly participants: readonly string[];
  readonly focused?: string;
  readonly percentage: number;
}

const separatorWidth = 10;

/** Where the pictures of a call stand, without a call. */
@Component({
  selector: 'call-layout-test',
  template: `
    <div class="line">
      @for (method of methods; track method) {
        <button class="btn" type="button" [attr.aria-pressed]="method === settings().method" (click)="change({ method })">
          {{ method }}
        </button>
      }
      <button class="btn" type="button" (click)="add()">Add participant</button>
      <button class="btn" type="button" (click)="change({ participants: settings().participants.slice(0, -1) })">
        Remove participant
      </button>
    </div>
    <div #stage class="stage">
      @for (tile of tiles(); track tile.id) {
        <button
          class="tile"
          type="button"
          [style]="tile.style"
          [style.--h]="+tile.id * 47"
          (click)="change({ focused: tile.id === settings().focused ? undefined : tile.id })"
        >
          Participant {{ tile.id }} {{ tile.id === layout().participantFocused ? 'FOCUSED' : '' }}
          <small>{{ tile.style['width'] }} × {{ tile.style['height'] }}</small>
        </button>
      }
      @if (layout().participantsAreaSeparator; as separator) {
        <div
          class="separator"
          [style]="style(separator)"
          (pointerdown)="$any($event.target).setPointerCapture($event.pointerId)"
          (pointermove)="moveSeparator($event, stage)"
          (pointerup)="change({ percentage: percentage() })"
        ></div>
      }
    </div>
  `,
  styles: `
    :host { display: grid; grid-template-rows: auto 1fr; gap: var(--space-3); height: 100%; padding: var(--space-3); }
    .line { flex-wrap: wrap; }
    .stage { position: relative; }
    .tile { position: absolute; display: grid; place-content: center; outline: 2px solid oklch(0.6 0.15 var(--h)); outline-offset: -2px; }
    .separator { position: absolute; background: var(--border); cursor: move; touch-action: none; }
  `,
})
export class CallLayoutTestComponent {
  private readonly app = nameTestApp<LayoutTestSettings>('Call layouts');
  protected readonly settings = this.app.appSettings;
  protected readonly methods = Object.keys(videoLayouts) as VideoLayoutMethod[];
  protected readonly percentage = signal(75);
  protected readonly style = tileStyle;

  private readonly size = computed(() => {
    const { width, height } = this.app.visibleSize();
    return { width: width - 24, height: height - 80 };
  });
  protected readonly layout = computed(() => {
    const { method, participants, focused } = this.settings();
    const request = videoLayoutRequest({
      method,
      participantIds: participants,
      focusParticipantId: focused,
      focusParticipantPercentage: this.percentage(),
      focusSeparatorWidth: separatorWidth,
      gap: 4,
      availableWidth: this.size().width,
      availableHeight: this.size().height,
    });
    return videoLayouts[method].calculateLayout(request);
  });
  protected readonly tiles = computed(() => {
    const { rectByParticipantId, participantFocused, participantsArea } = this.layout();
    return Array.from(rectByParticipantId, ([id, rect]) => ({
      id,
      style: tileStyle(rect, id === participantFocused ? undefined : participantsArea),
    }));
  });

  protected change(changes: Partial<LayoutTestSettings>): void {
    this.settings.update((settings) => ({ ...settings, ...changes }));
  }

  protected add(): void {
    const { participants } = this.settings();
    const next = Math.max(0, ...participants.map(Number)) + 1;
    this.change({ participants: [...participants, String(next)] });
  }

  protected moveSeparator(event: PointerEvent, stage: HTMLElement): void {
    if (!(event.target as Element).hasPointerCapture(event.pointerId)) return;
    const { left, top } = stage.getBoundingClientRect();
    const { clientX, clientY, movementX, movementY } = event;
    const pointer = { x: clientX - left, y: clientY - top, movementX, movementY };
    const area = { x: 0, y: 0, ...this.size() };
    const change = videoLayouts[this.settings().method].moveSeparator(pointer, area, separatorWidth);
    if (change) this.percentage.update((percentage) => percentage + change);
  }
}
