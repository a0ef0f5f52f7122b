import { Component, computed, inject } from '@angular/core';
import { QuickDialComponent } from '#features/call-screens/shared/quick-dial';
import { QuickdialService } from '#features/calls/contract/quick-dial';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForQuickDial } from '../contract/apps';
import { SettingComponent } from '../shared/setting.component';

/** The user's shortcuts to numbers, people, lines and teams. */
@Component({
  selector: 'quick-dial-settings',
  imports: [PopupAnchorDirective, QuickDialComponent, SettingComponent, TranslatePipe],
  template: `
    <ui-setting label="settings.quickDial" hint="settings.quickDial.hint">
      <button class="btn" type="button" [clickPopup]="create">
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'app.quickdial.create' | translate }}
      </button>
    </ui-setting>
    @if (hasKeys()) { <quick-dial class="setting" showEditControls /> }
  `,
  styles: 'quick-dial { display: block; padding-block: var(--space-1); }',
})
export class QuickDialSettingsComponent {
  private readonly keys = dataEventToSignal(inject(QuickdialService).quickdials);
  protected readonly hasKeys = computed(() => !!this.keys()?.length);
  protected readonly create = popupForQuickDial({});
}
