import { provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { RootComponent } from './root.component';
import { startServices } from './start-services';

bootstrapApplication(RootComponent, { providers: [provideZonelessChangeDetection(), startServices()] });
