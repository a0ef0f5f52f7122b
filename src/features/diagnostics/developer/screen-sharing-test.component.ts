import { Component, DestroyRef, inject, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { DesktopCapturerSource } from '#foundation/contract/windows';
import { nameTestApp } from './name-test-app';

const log = getLogger('ScreenSharingTest');

/** What could be shared: a browser asks by itself, the desktop application lists it. */
@Component({
  selector: 'screen-sharing-test',
  template: `
    <button class="btn" type="button" (click)="load()">Load sources</button>
    <div class="line">
      @for (source of sources(); track source.id) {
        <button class="card" type="button" [title]="source.id" (click)="choose(source)">
          <img [src]="source.thumbnailUrl" alt="" />
          <span class="line">
            @if (source.appIconUrl) { <img class="icon" [src]="source.appIconUrl" alt="" /> }
            {{ source.name }}
          </span>
        </button>
      }
    </div>
    <video autoplay muted [srcObject]="stream()"></video>
  `,
  styles:
    ':host { display: grid; align-content: start; justify-items: start; gap: var(--space-3); padding: var(--space-4); } .line { flex-wrap: wrap; } video { max-width: 100%; }',
})
export class ScreenSharingTestComponent {
  private readonly capturer = globalThis.hostApi?.desktopCapturer;
  protected readonly sources = signal<readonly DesktopCapturerSource[]>([]);
  protected readonly stream = signal<MediaStream | null>(null);

  constructor() {
    nameTestApp('Screen sources');
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  protected async load(): Promise<void> {
    const wanted = { types: ['screen', 'window'], thumbnailSize: { width: 320, height: 180 } } as const;
    if (this.capturer) {
      this.sources.set(
        await this.capturer.getSources({ ...wanted, types: [...wanted.types], fetchWindowIcons: true }),
      );
    } else await this.capture();
  }

  protected async choose({ id }: DesktopCapturerSource): Promise<void> {
    await this.capturer?.chooseSource(id);
    await this.capture();
  }

  private async capture(): Promise<void> {
    this.stop();
    try {
      this.stream.set(await navigator.mediaDevices.getDisplayMedia({ video: true }));
    } catch (error) {
      log.reason('Capture', error)();
    }
  }

  private stop(): void {
    for (const track of this.stream()?.getTracks() ?? []) track.stop();
  }
}
