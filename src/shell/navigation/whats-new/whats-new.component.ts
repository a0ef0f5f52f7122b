import { Component, computed, inject } from '@angular/core';
import { AppRef, type AppType } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { TranslatePipe } from '#ui/widgets/translate';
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
          @for (detail of info.details; track detail.name) {
            <p class="line">
              <i [class]="'icon muted ' + detail.iconCssClass" aria-hidden="true"></i>
              {{ 'app.whats-new.' + info.feature + '.' + detail.name | translate }}
            </p>
          }
          @if (info.adminRight && rights.hasRight(info.adminRight)) {
            <p class="muted">{{ 'app.whats-new.' + info.feature + '.admin' | translate }}</p>
          }
          @if (info.opens; as opens) {
            <button #anchor class="btn" type="button" (click)="open(anchor, opens.type)">
              {{ opens.labelKey | translate }}
            </button>
          }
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
    :host { display: grid; grid-template-columns: minmax(0, 48rem); align-content: start; gap: var(--space-3); padding: var(--space-4); }
    .line { margin-top: var(--space-2); }
    .btn { margin-top: var(--space-3); }
  `,
})
export class WhatsNewComponent {
  private readonly app: AppRef<WhatsNewSettings> = inject(AppRef);
  private readonly links = inject(AppFromUrlOpenerService);
  protected readonly rights = inject(RightsService);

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

  protected open(anchor: HTMLElement, type: AppType): void {
    void this.app.openAssociatePopup(anchor, type.name, type);
  }

  protected openSettings(section: string): void {
    void this.links.openAppFromUrl(`?app=UnifiedSettingsApp&section=${section}`);
  }
}
