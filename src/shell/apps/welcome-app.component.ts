import { Component, inject } from '@angular/core';
import { WelcomeScreenComponent } from '#features/tour/shared/welcome/welcome-screen.component';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';

@Component({
  selector: 'welcome-app',
  imports: [WelcomeScreenComponent],
  host: { tabindex: '-1' },
  template: '<welcome-screen />',
  // The page itself is nothing to press.
  styles: ':host(:focus) { outline: none; }',
})
export class WelcomeAppComponent implements AppHooks {
  private readonly app = inject(AppRef);

  constructor() {
    this.app.setTitle('app.welcome', undefined, 'icon-home');
    this.app.setLayoutingPreferences({ sizes: [{ width: 418, height: 250 }] });
  }

  /** People read here first; on the first button, one press too many would switch the language. */
  focus(): void {
    this.app.elementRef.nativeElement.focus({ preventScroll: true });
  }
}
