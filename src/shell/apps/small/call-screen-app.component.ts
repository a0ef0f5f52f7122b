import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';

/** Holds the place of a call's screen in arrangements that name it. */
@Component({ selector: 'call-screen-app', template: 'Ich bin der Callscreen' })
export class CallScreenAppComponent {
  constructor() {
    inject(AppRef).setLayoutingPreferences({ sizes: [{ width: 0, height: 0 }] });
  }
}
