import { Component } from '@angular/core';
import { presenceMenuApp } from '#features/people/contract/apps';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { InlineAppComponent } from '#ui/forms/shared/inline-app.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { OwnWindowComponent } from '../desktop/own-window.component';

/** Whom each of the contact lists shows. */
@Component({
  selector: 'manage-presence-settings',
  imports: [InlineAppComponent, OwnWindowComponent, TranslatePipe],
  template: `
    @for (list of lists; track list.type) {
      <h4 class="group-head">{{ 'settings.presenceList.' + list.type | translate }}</h4>
      @if (list.type === 'Window') { <own-window-settings name="presence" /> }
      <inline-app [appType]="menu" [appSettings]="list" />
    }
  `,
  styles: `
    .group-head { margin-top: var(--space-4); padding-inline: 0; }
    .group-head:first-child { margin-top: 0; }
    inline-app { display: block; margin-inline: calc(-1 * var(--space-4)); }
  `,
})
export class ManagePresenceSettingsComponent {
  protected readonly menu = presenceMenuApp;
  protected readonly lists = [
    ...(DesktopShellFlags.desktopHost ? [{ type: 'Window' }] : []),
    { type: 'Center' },
    { type: 'Sidebar' },
  ] as const;
}
