import { Component, computed, effect, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { TranslateService } from '../../../foundation/contract/texts';
import { WindowHelper } from '../../../foundation/contract/windows';
import { applyBranding } from '../../login/branding/apply-branding';
import { CustomBrandingService } from '../../login/branding/branding-service';
import { mediaSignal } from '../../widgets/media';
import { SamplesComponent } from '../../widgets/samples/samples.component';
import { dataEventToSignal } from '../contract/signals';
import { LayoutSamplesComponent } from '../layout/samples/samples.component';
import { ConnectionLostSignComponent } from '../overlay/connection-lost-sign.component';
import { OverlayComponent, type OverlayType } from '../overlay/overlay.component';
import { OverlayState } from '../overlay/overlay-state';
import { Session } from '../start/session';

/** The first page of every window: what covers it until, and whenever, nobody can work in it. */
@Component({
  selector: 'app-root',
  imports: [ConnectionLostSignComponent, LayoutSamplesComponent, OverlayComponent, SamplesComponent],
  template: `
    @if (developerPage) {
      @if (hasTexts()) {
        @switch (developerPage) {
          @case ('widgets') { @defer (on immediate) { <ui-samples /> } }
          @case ('layout') { @defer (on immediate) { <layout-samples /> } }
        }
      }
    } @else if (overlay() !== 'None') {
      <shell-overlay [overlay]="overlay()" />
    } @else if (state.showsConnectionSign()) {
      <connection-lost-sign />
    }
  `,
})
export class RootComponent {
  protected readonly state = inject(OverlayState);
  private readonly texts = inject(TranslateService);
  protected readonly hasTexts = dataEventToSignal(this.texts.onInitDone);
  private readonly language = dataEventToSignal(this.texts.onLanguageChange);
  protected readonly developerPage = new URLSearchParams(location.search).get('devpage');

  private readonly session = inject(Session);
  protected readonly overlay = computed((): OverlayType => {
    const overlay = this.state.overlay();
    if (overlay !== 'None' || WindowHelper.inWindow('Api')) return overlay;
    const session = this.session.state();
    if (session === 'failed') return 'LoadingFailed';
    // Nobody sees an empty window while the application behind the login loads.
    return session === 'ready' ? 'None' : 'Loading';
  });

  constructor() {
    // What is covered is still there, but neither to be seen nor to be reached with the keyboard.
    effect(() => this.session.view()?.toggleAttribute('inert', this.overlay() !== 'None'));

    const branding = dataEventToSignal(inject(CustomBrandingService).onCustomBranding, { initialValue: {} });
    const dark = mediaSignal('(prefers-color-scheme: dark)');
    const sanitizer = inject(DomSanitizer);
    effect(() => applyBranding(branding(), dark(), sanitizer));
    // Screen readers pronounce by it, and long German words break by it.
    effect(() => {
      this.hasTexts();
      document.documentElement.lang = this.language() ?? this.texts.usedLanguage;
    });
  }
}
