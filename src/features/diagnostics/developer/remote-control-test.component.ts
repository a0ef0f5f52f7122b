import { JsonPipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { RemoteControlService } from '#host/contract/remote-control';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { DraggableDirective, DraggableEmitterDirective } from './draggable';
import { nameTestApp } from './name-test-app';

const log = getLogger('RemoteControlTest');

/** Moves the pointer of this computer, and shows what arrives at a page. */
@Component({
  selector: 'remote-control-test',
  imports: [DraggableDirective, DraggableEmitterDirective, JsonPipe],
  template: `
    <p>Remote control: {{ status() ?? 'only in the desktop application' }}</p>
    <div class="line">
      @for (command of commands; track command.name) {
        <button class="btn" type="button" [disabled]="!control" (click)="run(command)">{{ command.name }}</button>
      }
    </div>
    <input class="input" aria-label="Text to copy" value="Text to copy" />
    <div class="field" (mousedown)="tell($event)" (mouseup)="tell($event)" (dblclick)="tell($event)">
      <div
        class="card"
        draggable-element
        (onPositionChanged)="place.set($event)"
        (onSizeChanged)="place.set($event)"
        (onMovementEnd)="place.set($event)"
      >Drag me, or my corner</div>
      <div
        class="card still"
        draggable-emitter-element
        (onMovementBegin)="place.set($event)"
        (onPositionChanged)="place.set($event)"
        (onSizeChanged)="place.set($event)"
        (onMovementEnd)="place.set($event)"
      >Drag me: I stay here, and tell</div>
    </div>
    <p class="num">{{ place() | json }}</p>
    <ol>
      @for (line of lines(); track $index) { <li class="num">{{ line }}</li> }
    </ol>
  `,
  styles: `
    :host { display: grid; align-content: start; gap: var(--space-3); padding: var(--space-4); }
    .field { position: relative; height: 20rem; border: 1px solid var(--border); }
    .card { position: absolute; left: 40px; top: 40px; width: 250px; height: 180px; }
    .card.still { left: 340px; height: 100px; }
  `,
})
export class RemoteControlTestComponent {
  protected readonly control = inject(RemoteControlService, { optional: true });
  protected readonly status = this.control
    ? dataEventToSignal(this.control.remoteControlSupported)
    : () => undefined;
  protected readonly lines = signal<readonly string[]>([]);
  protected readonly place = signal<object>({});

  protected readonly commands: readonly {
    readonly name: string;
    readonly run: (control: RemoteControlService) => Promise<unknown>;
  }[] = [
    { name: 'Middle of the screen', run: (control) => control.moveToRelative(0.5, 0.5) },
    { name: '50 pixels to the right', run: (control) => control.movePixels(50, 0) },
    { name: 'Click', run: (control) => control.click() },
    { name: 'Right click', run: (control) => control.click(true) },
    { name: 'Double click', run: (control) => control.dblclick() },
    { name: 'Copy', run: (control) => control.copyText() },
  ];

  constructor() {
    nameTestApp('Remote control');
  }

  /** Allowed for this one command only. */
  protected async run({ name, run }: (typeof this.commands)[number]): Promise<void> {
    if (!this.control) return;
    try {
      await this.control.grant();
      await run(this.control);
    } catch (error) {
      log.reason(name, error)();
    } finally {
      await this.control.revoke();
    }
  }

  protected tell({ type, button, clientX, clientY }: MouseEvent): void {
    this.lines.update((lines) => [`${type} ${button} at ${clientX}, ${clientY}`, ...lines].slice(0, 20));
  }
}
