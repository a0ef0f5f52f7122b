import { Component, computed, inject, untracked } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TranslateService } from '#foundation/contract/texts';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CountPipe } from '#ui/widgets/count';
import { TranslatePipe } from '#ui/widgets/translate';
import { afterStart } from '../after-start';
import { BarContents, type BottomBarEntry } from '../bar-contents';
import { NavigationOpener } from '../navigation';

/** The ways into the application, where a thumb reaches them. */
@Component({
  selector: 'bottom-bar-area',
  imports: [CountPipe, TranslatePipe],
  host: { class: 'bottombar', role: 'navigation', '[attr.aria-label]': 'name', 'tour-step': 'BottomBarArea' },
  template: `
    @if (navigation.available) {
      <button
        type="button"
        tour-step="BottomBarAreaNav"
        [attr.aria-expanded]="navigation.isOpen()"
        (click)="navigation.toggle()"
      >
        <i class="icon icon-menu" aria-hidden="true"></i>{{ 'app.navigation' | translate }}
      </button>
    }
    @for (entry of entries(); track entry.appId) {
      <button
        type="button"
        [attr.tour-step]="entry.tourStep"
        [attr.aria-current]="isSelected(entry) || null"
        (click)="choose(entry)"
      >
        <i [class]="'icon ' + entry.iconCssClass" aria-hidden="true"></i>{{ entry.label | translate }}
        @if (entry.waiting?.(); as count) {
          <span class="count" [class.tone-danger]="entry.isUrgent">{{ count | count }}</span>
        }
      </button>
    }
  `,
  styles: ':host { padding-block: var(--space-1); }',
})
export class BottomBarComponent {
  protected readonly name = inject(TranslateService).getTranslation('app.quickBar');
  protected readonly navigation = inject(NavigationOpener);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly all = inject(BarContents).bottomBar.map((entry) => ({
    ...entry,
    waiting: entry.count?.(),
  }));
  protected readonly entries = computed(() =>
    this.all.filter(
      ({ chat, right }) => (!right || this.rights()?.has(right)) && (!chat || !!this.user()?.userChatId),
    ),
  );
  private readonly layout = inject(LayoutManager);

  protected isSelected({ appId }: BottomBarEntry): boolean {
    const center = this.layout.centerAppRef();
    return !!center && (center.appId === appId || openedFrom(center) === appId);
  }

  protected async choose({ appId, area, type, resumes }: BottomBarEntry): Promise<void> {
    await afterStart(this.layout);
    const list = untracked(() => this.layout.getAppRef(appId));
    if (!list) {
      void this.layout.openApp(area, appId, type);
      return;
    }
    const [current, ...others] = untracked(() => this.layout.getAppRefsSortedByFocus());
    const isThere = !resumes || (current && openedFrom(current) === appId);
    const last = [current, ...others].find((app) => app === list || (app && openedFrom(app) === appId));
    (isThere ? list : (last ?? list)).focus();
  }
}

function openedFrom(app: AppRef): string | undefined {
  const target = app.backToTarget();
  return typeof target === 'object' ? target.appId : undefined;
}
