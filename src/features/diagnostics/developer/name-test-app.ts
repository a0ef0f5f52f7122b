import { inject } from '@angular/core';
import { AppRef, type LayoutingPreferences } from '#ui/frame/contract/layout';

/** Nobody translates the name of a tool for developers. */
export function nameTestApp<Settings = unknown>(
  name: string,
  preferences: LayoutingPreferences = { sizes: [{ width: 1000, height: 600 }] },
): AppRef<Settings> {
  const app = inject<AppRef<Settings>>(AppRef);
  app.setTitle(name, undefined, 'icon-settings');
  app.setLayoutingPreferences(preferences);
  return app;
}
