import { provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { type AppWindow, WindowHelper } from '../foundation/contract/windows';
import { RootComponent } from './shell/root/root.component';
import { startServices } from './shell/start/start-services';

bootstrapApplication(RootComponent, {
  providers: [provideZonelessChangeDetection(), startServices(WindowHelper.windowType as AppWindow)],
});
