import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '../../../widgets/translate';
import { AppRef } from '../../contract/layout';
import { AppFromUrlOpenerService } from '../../contract/url-apps';
import type { WhatsNewSettings } from '../apps';
import { features, type WhatsNewFeature } from './features';

/** One card for each feature: what it does, and where to try it. */
@Component({
  selector: 'whats-new',
  imports: [TranslatePipe],
  template: `
    @for (group of groups(); track group.titleKey) {
      <h2 class="heading">{{ group.titleKey | translate }}</h2>
      @for (info of group.features; track info.feature) {
        <article class="card">
          <div class="card-head">
            <i [class]="'icon ' + info.iconCssClass" aria-hidden="true"></i>
            <h3 class="title">{{ 'app.whats-new.' + info.feature | translate }}</h3>
          </div>
          <p>{{ 'app.whats-new.description.' + info.feature | translate }}</p>
          @if (info.settingsSection; as section) {
            <button class="btn" type="button" (click)="openSettings(section)">
              {{ 'generic.open-settings' | translate }}
            </button>
          }
        </article>
      }
    }
  `,
  styles: `
    :host { display: grid; align-content: start; gap: var(--space-3); max-width: 48rem; padding: var(--space-4); }
    .btn { margin-top: var(--space-3); }
  `,
})
export class WhatsNewComponent {
  private readonly app: AppRef<WhatsNewSettings> = inject(AppRef);
  private readonly links = inject(AppFromUrlOpenerService);

  protected readonly groups = computed(() => {
    const { newFeatures, olderFeatures } = this.app.appSettings();
    const inOrder = (names: readonly WhatsNewFeature[]) =>
      features.filter(({ feature }) => names.includes(feature));
    return [
      { titleKey: 'app.whats-new', features: inOrder(newFeatures) },
      { titleKey: 'app.whats-new.older', features: inOrder(olderFeatures) },
    ].filter((group) => group.features.length);
  });

  constructor() {
    this.app.setTitle('app.whats-new', undefined, 'icon-star');
  }

  protected openSettings(section: string): void {
    void this.links.openAppFromUrl(`?app=UnifiedSettingsApp&section=${section}`);
  }
}
