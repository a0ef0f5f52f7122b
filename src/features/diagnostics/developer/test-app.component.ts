import { Component, inject } from '@angular/core';
import type { AppType } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { nameTestApp } from './name-test-app';

const usualSizes = [
  { width: 450, height: 500 },
  { width: 400, height: 500 },
  { width: 300, height: 500 },
];

/** Fills whatever place it gets. */
@Component({
  selector: 'test-app',
  template: '',
  styles: ':host { display: block; min-height: 100%; background: mediumpurple; }',
})
class Test2AppComponent {
  constructor() {
    nameTestApp('Sizes', { sizes: usualSizes });
  }
}

const secondApp: AppType = { name: 'Test2App', load: async () => Test2AppComponent };

/** How the layout places an app that is far too tall, and another one that belongs to it. */
@Component({
  selector: 'test-1-app',
  template: '@for (number of numbers; track number) { <div>{{ number }}</div> }',
  styles: ':host { display: block; background: lightseagreen; }',
})
export class TestAppComponent {
  protected readonly numbers = Array.from({ length: 1000 }, (_, index) => index);
  private readonly app = nameTestApp('Sizes', { sizes: [{ width: 100, height: 10_000 }, ...usualSizes] });

  constructor() {
    inject(TypeRegistryService).addAppType(secondApp);
  }

  afterAppInitialized(): void {
    void this.app.openAssociateApp('Center', 'Test2App', secondApp);
  }
}
