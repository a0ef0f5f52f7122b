import { Component } from '@angular/core';
import { injectReachability, type Reachability } from '#features/people/shared/reachability';
import { TranslatePipe } from '#ui/widgets/translate';

const signs: Readonly<Record<Reachability, string>> = {
  NoConnection: 'icon-offline tone-danger',
  Redirected: 'icon-redirect tone-warning',
  VoiceMail: 'icon-voicemail tone-warning',
  Partly: 'icon-redirect tone-warning',
  Silent: 'icon-bell-off tone-danger',
  PartlySilent: 'icon-bell-off tone-warning',
  Busy: 'icon-phone tone-warning',
  NoPhone: 'icon-warning tone-warning',
  Rings: 'icon-phone tone-success',
};

/** Says what happens to a call for the user now; what can be done about it stands beside it. */
@Component({
  selector: 'incoming-device-info',
  imports: [TranslatePipe],
  template: `
    @if (reach.state(); as state) {
      <div class="line">
        <i [class]="'icon ' + signs[state]" aria-hidden="true"></i>
        <span class="grow" role="status">{{ 'people.reach.' + state | translate: reach.redirectedTo() }}</span>
        <ng-content />
      </div>
    }
  `,
  styles: `
    .line { padding-block: var(--space-3); }
    .icon { color: var(--tone); }
  `,
})
export class IncomingDeviceInfoComponent {
  protected readonly reach = injectReachability();
  protected readonly signs = signs;
}
