import { Component, computed, inject } from '@angular/core';
import { OwnCallbacks } from '#features/call-screens/callbacks/own-automatic-callback-requests';
import { OwnAutomaticCallbackRequestsComponent } from '#features/call-screens/callbacks/own-automatic-callback-requests.component';
import { EmbeddedInfo } from '#foundation/contract/client';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslateTitlePipe } from '#ui/frame/shared/translate-title';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { AppLabelComponent } from '../app-label';
import { closeByMiddleClick, isCloseKey, listOpenApps, type OpenApp } from '../open-apps';

const isBeside = ({ app }: OpenApp) => Number(app.createdInArea !== 'Center');
const titleOf = ({ app }: OpenApp) => app.titleInfo()?.key ?? '';
const byPlace = (a: OpenApp, b: OpenApp) => isBeside(a) - isBeside(b) || titleOf(a).localeCompare(titleOf(b));

/** Everything that is open, to go there or to close it. */
@Component({
  selector: 'open-apps',
  imports: [
    OwnAutomaticCallbackRequestsComponent,
    AppLabelComponent,
    KeyListDirective,
    KeyListItemDirective,
    TooltipDirective,
    TranslatePipe,
    TranslateTitlePipe,
  ],
  host: { role: 'dialog', 'aria-labelledby': 'open-apps-title', 'tour-step': 'SwitchTabs' },
  template: `
    <h2 class="title" id="open-apps-title">{{ 'tab-bar.opened-tabs' | translate }}</h2>
    <div ui-key-list>
      @for (entry of apps(); track entry.app) {
        <div
          class="row"
          [attr.aria-current]="entry.app === layout.centerAppRef() || null"
          [style.margin-inline-start.px]="entry.level * 26"
          (auxclick)="closeByMiddleClick($event, entry.app)"
        >
          <button class="row-main" type="button" ui-key-item (click)="choose(entry.app)" (keydown)="press($event, entry.app)">
            <app-label [app]="entry.app" />
          </button>
          @if (!entry.app.holdsInput()) {
            <span class="row-end">
              <button
                class="btn btn-icon btn-quiet"
                type="button"
                [text-tooltip]="'app.close' | translate: (entry.app.titleInfo() | translateTitle)"
                (click)="entry.app.closeByUser()"
              >
                <i class="icon icon-s icon-close" aria-hidden="true"></i>
              </button>
            </span>
          }
        </div>
      }
    </div>
    @if (callbacks.count()) {
      <h3 class="label">{{ 'app.automaticCallbackRequest.short' | translate }}</h3>
      <own-automatic-callback-requests />
    }
    @if (apps().length > 1) {
      <div class="line">
        <button class="btn grow" type="button" (click)="closeOthers()">{{ 'generic.closeOthers' | translate }}</button>
        <button class="btn grow" type="button" (click)="closeAll()">{{ 'generic.closeAll' | translate }}</button>
      </div>
    }
  `,
  styleUrl: './bar-popup.css',
})
export class OpenAppsComponent {
  protected readonly callbacks = inject(OwnCallbacks);
  private readonly popup = inject(AppRef);
  protected readonly layout = this.popup.layoutManager;
  protected readonly apps = computed(() => {
    const apps = listOpenApps(this.layout);
    if (!EmbeddedInfo.embedded) return apps;
    // Beside another page, what always stays is what people come for.
    const staying = apps.filter(({ app }) => app.closeProhibited()).toSorted(byPlace);
    return [...staying, ...apps.filter((entry) => !staying.includes(entry))];
  });
  protected readonly closeByMiddleClick = closeByMiddleClick;

  constructor() {
    this.popup.setLayoutingPreferences({
      sizes: [{ width: 325 }],
      preferPopupPlacement: ['BottomRightAligned'],
    });
  }

  protected choose(app: AppRef): void {
    this.popup.close();
    this.layout.selectApp(app.appId);
  }

  protected press(event: KeyboardEvent, app: AppRef): void {
    if (isCloseKey(event)) app.closeByUser();
  }

  protected closeOthers(): void {
    const kept = new Set<AppRef>();
    // It would close with the app through which it was opened.
    for (let app = this.layout.centerAppRef(); app; app = this.layout.getAppRef(app.associateOf ?? ''))
      kept.add(app);
    for (const { app } of this.apps()) if (!kept.has(app)) app.closeByUser();
    this.popup.close();
  }

  protected closeAll(): void {
    for (const { app } of this.apps()) app.closeByUser();
    this.popup.close();
  }
}
