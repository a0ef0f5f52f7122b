import { Component, computed, effect, inject } from '@angular/core';
import { LoginSamplesComponent } from '#features/login/samples.component';
import { CameraTestAppComponent } from '#features/webrtc/device-test/camera-test-app.component';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper } from '#foundation/contract/windows';
import { WindowManagementService } from '#host/contract/windows';
import { FormsTestAppComponent } from '#ui/forms/samples/samples.component';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { SamplesComponent } from '#ui/widgets/samples/samples.component';
import { LayoutSamplesComponent } from '../layout/samples/samples.component';
import { OverlayComponent, type OverlayType } from '../overlay/overlay.component';
import { OverlayState } from '../overlay/overlay-state';
import { Session } from '../start/session';
import { followAppearance } from './appearance';
import { followBodyClass } from './body-class';
import { DebugHostComponent } from './debug-host.component';
import { developerPage } from './developer-page';
import { registerWindowMove } from './window-move';

/** The first page of every window: what covers it until, and whenever, nobody can work in it. */
@Component({
  selector: 'tq-pravenor',
  imports: [
    DebugHostComponent,
    FormsTestAppComponent,
    LayoutSamplesComponent,
    LoginSamplesComponent,
    CameraTestAppComponent,
    OverlayComponent,
    SamplesComponent,
  ],
  template: `
    @switch (hasTexts() ? developerPage : 'none') {
      @case ('widgets') { @defer (on immediate) { <ui-samples /> } }
      @case ('layout') { @defer (on immediate) { <layout-samples /> } }
      @case ('forms') { @defer (on immediate) { <forms-samples /> } }
      @case ('login') { @defer (on immediate) { <login-samples /> } }
      @case ('media') { @defer (on immediate) { <camera-test-app /> } }
      @default {
        @if (isApiWindow) {
          @defer (on immediate) { <debug-host /> }
        } @else if (overlay() !== 'None') {
          <shell-overlay [overlay]="overlay()" />
        }
      }
    }
  `,
})
export class AppComponent {
  private readonly state = inject(OverlayState);
  protected readonly hasTexts = dataEventToSignal(inject(TranslateService).onInitDone);
  protected readonly developerPage = developerPage;

  protected readonly isApiWindow = WindowHelper.inWindow('Api');

  private readonly session = inject(Session);
  private focused: Element | null = null;
  protected readonly overlay = computed((): OverlayType => {
    const overlay = this.state.overlay();
    if (overlay !== 'None') return overlay;
    const session = this.session.state();
    if (session === 'failed') return 'LoadingFailed';
    // Nobody sees an empty window while the application behind the login loads.
    return session === 'ready' ? 'None' : 'Loading';
  });

  constructor() {
    // While it still opens, the keyboard already goes where it belongs.
    effect(() => this.cover(this.session.view(), this.state.overlay() !== 'None'));

    followAppearance();
    followBodyClass();
    const host = inject(WindowManagementService, { optional: true });
    if (host && WindowHelper.titlebarHidden) registerWindowMove(host);
  }

  /** What is covered is still there, but neither to be seen nor to be reached with the keyboard, which comes back later. */
  private cover(view: HTMLElement | undefined, covered: boolean): void {
    if (!view || view.inert === covered) return;
    if (covered) this.focused = document.activeElement;
    view.inert = covered;
    if (!covered && this.focused instanceof HTMLElement) this.focused.focus({ preventScroll: true });
  }
}
