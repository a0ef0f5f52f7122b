import { Component, type ElementRef, inject, input, viewChild } from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { AppRef } from '#ui/frame/contract/layout';
import { openDropdown } from '#ui/frame/shared/dropdown';
import { TranslatePipe } from '#ui/widgets/translate';
import { percentText } from '../statistics/figures';
import { DashboardClockComponent } from './dashboard-clock.component';
import type { DashboardState } from './dashboard-state';

export interface DashboardDisplay {
  readonly state: DashboardState;
  readonly zoom: () => number;
  /** The size follows the width of the window. */
  readonly autoZoom: () => boolean;
  updateAutoZoom(on: boolean): void;
  updateZoom(percent: number): void;
  /** Absent for those who may not change dashboards. */
  readonly edit?: (create: boolean) => void;
}

const [smallest, largest, step] = [25, 200, 5];
/** No dashboard has this id. */
const newDashboard = 0;

/** Which dashboard is shown, and how large. */
@Component({
  selector: 'cc-dashboard-bar',
  imports: [DashboardClockComponent, TranslatePipe],
  host: { class: 'line' },
  template: `
    @let shown = display();
    @if (shown.state.configs()?.length || shown.edit) {
      <button type="button" class="line heading" aria-haspopup="dialog" #choice (click)="choose(choice)">
        <span class="cut">{{ shown.state.selectedConfig()?.name ?? (shown.state.configs() ? ('app.callcenter.choose' | translate) : '…') }}</span><i class="icon icon-chevron-down" aria-hidden="true"></i>
      </button>
    }
    <cc-clock class="muted roomy" />
    <span class="line push">
      <span class="line roomy">
        <button type="button" class="btn btn-icon btn-quiet" [disabled]="shown.autoZoom() || shown.zoom() <= smallest"
          [attr.aria-label]="'app.callcenter.zoom.smaller' | translate" (click)="shown.updateZoom(shown.zoom() - step)">−</button>
        <button type="button" class="btn btn-quiet num" [attr.aria-pressed]="shown.autoZoom()"
          [title]="'app.callcenter.zoom.auto' | translate" (click)="shown.updateAutoZoom(!shown.autoZoom())">
          {{ percentText(round(shown.zoom())) }}
        </button>
        <button type="button" class="btn btn-icon btn-quiet" [disabled]="shown.autoZoom() || shown.zoom() >= largest"
          [attr.aria-label]="'app.callcenter.zoom.larger' | translate" (click)="shown.updateZoom(shown.zoom() + step)">+</button>
      </span>
      @if (shown.edit; as edit) {
        @if (shown.state.selectedConfig()) {
          <button type="button" class="btn btn-icon btn-quiet" [title]="'app.callcenter.config.edit' | translate"
            [attr.aria-label]="'app.callcenter.config.edit' | translate" (click)="edit(false)">
            <i class="icon icon-edit" aria-hidden="true"></i>
          </button>
        }
      }
      <button type="button" class="btn btn-icon btn-quiet" [attr.aria-pressed]="app.fullScreen()"
        [title]="'app.callcenter.fullscreen' | translate" [attr.aria-label]="'app.callcenter.fullscreen' | translate"
        (click)="toggleFullScreen()">
        <i class="icon icon-expand" aria-hidden="true"></i>
      </button>
    </span>
  `,
  styles:
    ':host { --gap: var(--space-4); padding-inline: var(--space-4); container-type: inline-size; } .push, .push .line { --gap: var(--space-1); } @container (width < 32rem) { .roomy { display: none; } }',
})
export class CcDashboardBarComponent {
  readonly display = input.required<DashboardDisplay>();

  protected readonly app = inject(AppRef);
  private readonly keyboard = inject(WindowKeyboard);
  protected readonly round = Math.round;
  protected readonly percentText = percentText;
  protected readonly smallest = smallest;
  protected readonly largest = largest;
  protected readonly step = step;

  private readonly choice = viewChild<ElementRef<HTMLElement>>('choice');

  /** The keyboard begins here: the first control below would call the team. */
  focus(): void {
    this.choice()?.nativeElement.focus({ preventScroll: true });
  }

  /** Whoever has the keyboard in the bar keeps it in sight, which is not what a screen on the wall is for. */
  protected toggleFullScreen(): void {
    this.app.fullScreen.update((on) => !on);
    if (this.app.fullScreen()) this.keyboard.release();
  }

  protected async choose(anchor: HTMLElement): Promise<void> {
    const { state, edit } = this.display();
    const another = { value: newDashboard, labelKey: 'app.callcenter.config.new', iconCssClass: 'icon-plus' };
    const chosen = await openDropdown(this.app, anchor, {
      name: state.selectedConfig()?.name ?? '',
      options: [
        ...(state.configs() ?? []).map(({ id, name }) => ({ value: id, label: name })),
        ...(edit ? [another] : []),
      ],
      selectedOption: state.selectedConfig()?.id,
    });
    if (chosen?.value) state.selectConfig({ id: chosen.value });
    else if (chosen) edit?.(true);
  }
}
