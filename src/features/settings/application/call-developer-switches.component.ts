import { Component, computed, inject } from '@angular/core';
import {
  ActiveCallControlsService,
  type FocusSelectionMode,
} from '#features/call-screens/contract/active-call-controls';
import { bindSetting, type SettingBinding } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

/** What only developers change about the call view. */
@Component({
  selector: 'call-developer-switches',
  imports: [SettingSwitchComponent],
  host: { class: 'settings' },
  template: `
    <setting-switch
      text="Experimental features"
      note="One more layout, and a border around yourself while you are muted"
      [binding]="experimental"
    />
    <setting-switch
      text="Force mobile controls"
      note="The call view has as few buttons as on a phone"
      [binding]="mobileControls"
    />
    <setting-switch
      text="Auto focus by sound activity"
      note="The large picture is whoever speaks, not whoever shows a screen"
      [binding]="voiceFocus"
    />
  `,
})
export class CallDeveloperSwitchesComponent {
  private readonly controls = inject(ActiveCallControlsService);
  protected readonly experimental = bindSetting(this.controls.experimentalFeatures);
  protected readonly mobileControls = bindSetting(this.controls.useMobileControlsAlways);
  private readonly focus = bindSetting<FocusSelectionMode>(this.controls.focusSelectionMode);
  protected readonly voiceFocus: SettingBinding<boolean> = {
    ...this.focus,
    value: computed(() => this.focus.value() === 'Audio'),
    set: (on) => this.focus.set(on ? 'Audio' : 'ScreenType'),
  };
}
