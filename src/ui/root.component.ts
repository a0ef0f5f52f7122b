import { Component, computed, effect, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { ApiClientService } from '../api/contract/api-client';
import { LoginService } from '../api/contract/login';
import { TranslateService } from '../foundation/contract/texts';
import { applyBranding } from './login/branding/apply-branding';
import { CustomBrandingService } from './login/branding/branding-service';
import { LoginComponent } from './login/login.component';
import { MainViewComponent } from './main-view.component';
import { dataEventToSignal } from './shell/contract/signals';
import { mediaSignal } from './widgets/media';
import { SamplesComponent } from './widgets/samples/samples.component';

/** The login for whoever is not logged in, the application for everybody else. */
@Component({
  selector: 'app-root',
  imports: [LoginComponent, MainViewComponent, SamplesComponent],
  template: `
    @switch (view()) {
      @case ('login') { <app-login /> }
      @case ('main') { @defer (on immediate) { <app-main-view /> } }
      @case ('samples') { @defer (on immediate) { <ui-samples /> } }
    }
  `,
})
export class RootComponent {
  private readonly login = inject(LoginService);
  private readonly loginStatus = dataEventToSignal(this.login.onLoggedInChanged);
  private readonly connection = dataEventToSignal(inject(ApiClientService).onConnectionStatus);
  private readonly texts = inject(TranslateService);
  private readonly hasTexts = dataEventToSignal(this.texts.onInitDone);
  private readonly language = dataEventToSignal(this.texts.onLanguageChange);
  private readonly showsSamples = new URLSearchParams(location.search).get('devpage') === 'widgets';

  protected readonly view = computed(() => {
    if (!this.hasTexts()) return 'nothing';
    if (this.showsSamples) return 'samples';
    if (this.loginStatus() === 'Authenticated' || this.loginStatus() === 'Anonymous') return 'main';
    // A server that never answered is the login page's business too, as another one can be chosen there.
    return this.loginStatus() || this.connection()?.errorMessage ? 'login' : 'nothing';
  });

  constructor() {
    const branding = dataEventToSignal(inject(CustomBrandingService).onCustomBranding, { initialValue: {} });
    const dark = mediaSignal('(prefers-color-scheme: dark)');
    const sanitizer = inject(DomSanitizer);
    effect(() => applyBranding(branding(), dark(), sanitizer));
    // Screen readers pronounce by it, and long German words break by it.
    effect(() => {
      this.hasTexts();
      document.documentElement.lang = this.language() ?? this.texts.usedLanguage;
    });
    this.login.connect();
  }
}
