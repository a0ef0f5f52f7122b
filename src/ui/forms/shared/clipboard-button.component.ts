import { Component, inject, input, type OnDestroy, output, signal } from '@angular/core';
import { type Clock, systemClock } from '#foundation/clock';
import { TranslateService } from '#foundation/contract/texts';
import { ScreenReaderAnnouncerService } from '#ui/frame/contract/screen-reader-announcer';
import { TooltipDirective } from '#ui/widgets/tooltip';

const checkMarkMsecs = 2500;

/** Copies a text, and says so with a check mark. */
@Component({
  selector: 'clipboard-button',
  imports: [TooltipDirective],
  template: `
    <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="tooltip" (click)="copy($event)">
      <i [class]="copied() ? 'icon icon-check tone-success' : 'icon icon-copy'" aria-hidden="true"></i>
    </button>
  `,
  styles: '.tone-success { color: var(--tone); }',
})
export class ClipboardButtonComponent implements OnDestroy {
  readonly text = input.required<string>();
  readonly onError = output<unknown>();

  protected readonly copied = signal(false);
  protected readonly tooltip = inject(TranslateService).getTranslation('app.clipboard.copy');
  private readonly announcements = inject(ScreenReaderAnnouncerService);
  private readonly clock: Clock = systemClock;
  private stopTimer = () => {};

  ngOnDestroy(): void {
    this.stopTimer();
  }

  protected async copy(event: Event): Promise<void> {
    event.stopPropagation();
    event.preventDefault();
    try {
      await navigator.clipboard.writeText(this.text());
    } catch (error) {
      this.onError.emit(error);
      return;
    }
    this.copied.set(true);
    this.announcements.announceMessageFromKey('app.clipboard.copied');
    this.stopTimer();
    this.stopTimer = this.clock.after(checkMarkMsecs, () => this.copied.set(false));
  }
}
