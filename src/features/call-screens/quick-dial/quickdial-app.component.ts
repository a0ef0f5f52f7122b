import { Component, inject, signal } from '@angular/core';
import { QuickdialService } from '#features/calls/contract/quick-dial';
import { popupForQuickDial } from '#features/settings/contract/apps';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { QuickDialComponent } from './quick-dial.component';

/** The user's quick dial keys as an app of their own. */
@Component({
  selector: 'quickdial-app',
  imports: [
    PopupAnchorDirective,
    QuickDialComponent,
    GenericSearchComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    @if (keys().length) {
      <div class="line">
        <generic-search class="grow" [searchText]="term()" (searchChanged)="term.set($event)" />
        <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'app.quickdial.create' | translate" [clickPopup]="create">
          <i class="icon icon-plus" aria-hidden="true"></i>
        </button>
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-pressed]="editing()"
          [text-tooltip]="'user.settings.quickDialKeys.rearrange' | translate"
          (click)="editing.set(!editing())"
        >
          <i class="icon icon-edit" aria-hidden="true"></i>
        </button>
      </div>
      <quick-dial [filter]="{ term: term() }" [showEditControls]="editing()" />
    } @else {
      <div class="empty">
        <i class="icon icon-hotkey" aria-hidden="true"></i>
        <p class="title">{{ 'app.quickdial.none' | translate }}</p>
        <p class="muted">{{ 'app.quickdial.none.hint' | translate }}</p>
        <button class="btn btn-solid" type="button" [clickPopup]="create">{{ 'app.quickdial.create' | translate }}</button>
        <button class="btn btn-quiet" type="button" (click)="openSettings()">{{ 'generic.open-settings' | translate }}</button>
      </div>
    }
  `,
  styles: ':host { display: grid; gap: var(--space-2); padding: var(--space-3); align-content: start; }',
})
export class QuickdialAppComponent {
  protected readonly keys = dataEventToSignal(inject(QuickdialService).quickdials, { initialValue: [] });
  protected readonly term = signal('');
  protected readonly editing = signal(false);
  protected readonly create = popupForQuickDial({});
  private readonly settings = inject(UnifiedSettingsService);

  constructor() {
    const app = inject(AppRef);
    app.setTitle('quickdial.key', undefined, 'icon-hotkey');
    app.setLayoutingPreferences({ sizes: [{ width: 264 }], stretchable: true });
  }

  protected openSettings(): void {
    void this.settings.open('quickDial');
  }
}
