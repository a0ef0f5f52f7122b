import { ErrorHandler, provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { DetectingErrorHandler } from '#features/diagnostics/shared/detected-errors';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { AppComponent } from '#shell/root/app.component';
import { dropStrayClicks } from '#shell/root/stray-clicks';
import { startServices } from '#shell/start/start-services';

// Before anybody else listens.
dropStrayClicks();
bootstrapApplication(AppComponent, {
  providers: [
    provideZonelessChangeDetection(),
    { provide: ErrorHandler, useClass: DetectingErrorHandler },
    startServices(WindowHelper.windowType as AppWindow),
  ],
});
