import { Component, computed, inject } from '@angular/core';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { AppRef } from '#ui/frame/contract/layout';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { AppActionsComponent } from '../app-actions';
import { AppLabelComponent, isRoom } from '../app-label';
import { openAppsApp } from '../apps';
import { backFrom } from '../back';

/** What a small window has in place of tabs: where one is, the way back, and all that is open. */
@Component({
  selector: 'top-bar',
  imports: [
    AppActionsComponent,
    AppLabelComponent,
    AvatarComponent,
    PopupAnchorDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { class: 'line ink' },
  template: `
    @if (back(); as back) {
      <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'generic.back' | translate" (click)="back()">
        <i class="icon icon-back" aria-hidden="true"></i>
      </button>
    }
    @if (center(); as app) {
      @if (!(app.searchActive() && app.titleFunctions().supportsSearch)) {
        @if (jid(); as jid) {
          <button class="btn btn-icon btn-quiet face" type="button" [clickPopup]="card">
            <avatar [jid]="jid" avatarSize="Tiny" showIndicator />
            <span class="visually-hidden">{{ 'people.details' | translate }}</span>
          </button>
        }
        <button
          class="btn btn-quiet grow"
          type="button"
          tour-step="TopBarAreaLeft"
          [clickPopup]="openApps"
        >
          <app-label class="title" [app]="app" [icon]="!jid()" names="main" />
          <i class="icon icon-s icon-chevron-down" aria-hidden="true"></i>
        </button>
      }
      <app-actions [app]="app" />
    }
  `,
  styles: `
    :host { padding-inline: var(--space-2); }
    .btn.grow { justify-content: flex-start; container: app-name / inline-size; }
    .face + .btn { padding-inline-start: var(--space-1); }
  `,
})
export class TopBarComponent {
  private readonly app = inject(AppRef);
  private readonly layout = this.app.layoutManager;
  /** Elsewhere its tab names it. */
  protected readonly center = computed(() =>
    this.layout.smallLayout() ? this.layout.centerAppRef() : undefined,
  );
  protected readonly jid = computed(() => {
    const title = this.center()?.titleInfo();
    return isRoom(title) ? undefined : title?.jid;
  });
  /** Of whom a conversation is with. */
  protected readonly card = popupForDialCard(() => ({ jid: this.jid() }));
  protected readonly back = computed(() => backFrom(this.center()));
  protected readonly openApps = { info: () => ({ type: openAppsApp, subId: 'open-apps' }) };

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 150 }], stretchable: true, layoutOn: ['Small'] });
  }
}
