import { Component, provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';

@Component({ selector: 'app-root', template: '<h1>Hello</h1>' })
export class RootComponent {}

bootstrapApplication(RootComponent, { providers: [provideZonelessChangeDetection()] });
