import { Component, DestroyRef, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { GlobalSearchService } from '#features/people/contract/search';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { injectSearchHint } from '#features/people/shared/search-hint';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { EmbeddedInfo, PlatformInfo } from '#foundation/contract/client';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { ZoomService } from '#ui/frame/contract/zoom';
import { ColorSchemeComponent } from '#ui/frame/shared/color-scheme.component';
import { LanguageSelectionComponent } from '#ui/frame/shared/language-selection.component';
import { ZoomComponent } from '#ui/frame/shared/zoom.component';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { TourService } from '../../contract/tour';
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
  protected readonly search = inject(GlobalSearchService);
  private readonly settings = inject(UnifiedSettingsService, { optional: true });
  private readonly tours = inject(TourService, { optional: true });
  protected readonly searchHint = injectSearchHint('welcome.screen.search.2');
  protected readonly tourIsNew = this.tours && dataEventToSignal(this.tours.tourInfoEnabled);
  private readonly tooltips = new TooltipPlaces(inject(DestroyRef));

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
