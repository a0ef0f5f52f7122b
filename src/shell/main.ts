import { ErrorHandler, provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { DetectingErrorHandler } from '#features/diagnostics/shared/detected-errors';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { followFullScreen } from '#shell/contract/full-screen';
import { AppComponent } from '#shell/root/app.component';
import { dropStrayClicks } from '#shell/root/stray-clicks';
import { startServices } from '#shell/start/start-services';
import { followPointer } from '#ui/widgets/aim';
import { followOwnDoing } from '#ui/widgets/own-doing';

// Before anybody else listens.
dropStrayClicks();
followOwnDoing();
followPointer();
followFullScreen();
bootstrapApplication(AppComponent, {
  providers: [
    provideZonelessChangeDetection(),
    { provide: ErrorHandler, useClass: DetectingErrorHandler },
    startServices(WindowHelper.windowType as AppWindow),
  ],
});
