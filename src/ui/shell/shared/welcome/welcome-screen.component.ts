import { Component, DestroyRef, inject, untracked } from '@angular/core';
import { LoginService } from '../../../../api/contract/login';
import { EmbeddedInfo, PlatformInfo } from '../../../../foundation/contract/client';
import { AvatarComponent } from '../../../people/shared/avatar.component';
import { UnifiedSettingsService } from '../../../settings/contract/settings-app';
import { TourService } from '../../../tour/contract/tour';
import { TooltipDirective } from '../../../widgets/tooltip';
import { TranslatePipe } from '../../../widgets/translate';
import { dialEntry } from '../../areas/bar-contents';
import { AppRef } from '../../contract/layout';
import { dataEventToSignal } from '../../contract/signals';
import { ZoomService } from '../../contract/zoom';
import { ColorSchemeComponent } from '../color-scheme.component';
import { LanguageSelectionComponent } from '../language-selection.component';
import { ZoomComponent } from '../zoom.component';
import { TooltipPlaces } from './tooltip-places';
import { WelcomeTopicsComponent } from './topics.component';

/** The first thing that people see: what they may want to set up, and how to find their way. */
@Component({
  selector: 'welcome-screen',
  imports: [
    ColorSchemeComponent,
    LanguageSelectionComponent,
    AvatarComponent,
    TooltipDirective,
    TranslatePipe,
    WelcomeTopicsComponent,
    ZoomComponent,
  ],
  templateUrl: './welcome-screen.component.html',
  styleUrl: './welcome-screen.component.css',
})
export class WelcomeScreenComponent {
  protected readonly user = dataEventToSignal(inject(LoginService).user);
  protected readonly embedded = EmbeddedInfo.embedded;
  protected readonly zooms = inject(ZoomService).supported;
  protected readonly touch = PlatformInfo.isTouch();
  protected readonly app = inject(AppRef);
  private readonly layout = this.app.layoutManager;
  private readonly settings = inject(UnifiedSettingsService, { optional: true });
  private readonly tours = inject(TourService, { optional: true });
  protected readonly tourIsNew = this.tours && dataEventToSignal(this.tours.tourInfoEnabled);
  private readonly tooltips = new TooltipPlaces(inject(DestroyRef));

  protected dial(): void {
    const { area, appId, type } = dialEntry;
    const field = untracked(() => !this.layout.smallLayout() && this.layout.getAppRef('app.globalSearch'));
    if (field) field.focus();
    else void this.layout.openApp(area, appId, type);
  }

  /** Calls inside another page's window ring on other devices. */
  protected openDevices(): void {
    void this.settings?.open('telephony', this.app);
  }

  protected startTour(): void {
    void this.tours?.start();
  }

  protected showTooltips(): void {
    this.tooltips.show();
  }
}
