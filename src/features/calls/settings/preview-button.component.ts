import { Component, computed, input } from '@angular/core';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SoundPreview } from './sounds';

/** Lets the user hear a sound, and stops it again. */
@Component({
  selector: 'preview-button',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <button
      class="btn btn-icon btn-quiet"
      type="button"
      [text-tooltip]="(isPlaying() ? 'settings.sound.stop' : 'settings.sound.preview') | translate"
      (click)="preview().toggle(this, file(), volume())"
    >
      <i [class]="'icon icon-' + (isPlaying() ? 'stop' : 'speaker')" aria-hidden="true"></i>
    </button>
  `,
})
export class PreviewButtonComponent {
  readonly preview = input.required<SoundPreview>();
  readonly file = input.required<string>();
  readonly volume = input(100);
  protected readonly isPlaying = computed(() => this.preview().playing() === this);
}
