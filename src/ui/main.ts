import { ErrorHandler, provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { type AppWindow, WindowHelper } from '../foundation/contract/windows';
import { DetectingErrorHandler } from './diagnostics/shared/detected-errors';
import { RootComponent } from './shell/root/root.component';
import { startServices } from './shell/start/start-services';

bootstrapApplication(RootComponent, {
  providers: [
    provideZonelessChangeDetection(),
    { provide: ErrorHandler, useClass: DetectingErrorHandler },
    startServices(WindowHelper.windowType as AppWindow),
  ],
});
