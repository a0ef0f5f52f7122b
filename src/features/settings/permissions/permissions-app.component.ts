import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { PermissionsConfigurationComponent } from './permissions-configuration.component';

/** The permissions outside the settings, for whoever is missing one right now. */
@Component({
  selector: 'permissions-app',
  imports: [PermissionsConfigurationComponent],
  template: '<permissions-configuration />',
  styles: ':host { display: block; padding: 0 var(--space-4) var(--space-4); }',
})
export class PermissionsAppComponent {
  constructor() {
    const app = inject(AppRef);
    app.setTitle('settings.section.androidPermissionOptions', undefined, 'icon-lock');
    app.setLayoutingPreferences({
      sizes: [{ width: 360, height: 600 }],
      forcePopupFullscreen: app.viewPortInfo().small,
    });
  }
}
