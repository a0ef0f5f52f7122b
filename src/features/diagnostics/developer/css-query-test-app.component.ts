import { Component } from '@angular/core';
import { nameTestApp } from './name-test-app';

/** What the style sheet knows of the pointer. */
@Component({
  selector: 'css-query-test-app',
  template: `
    <h2 class="title">CssQueryTestAppComponent</h2>
    <p class="hover">&#64;hover: hover</p>
    <p class="none">&#64;hover: none</p>
  `,
  styles: `
    :host { display: block; padding: var(--space-4); }
    p { display: none; }
    @media (hover: hover) { .hover { display: block; } }
    @media (hover: none) { .none { display: block; } }
  `,
})
export class CssQueryTestAppComponent {
  constructor() {
    nameTestApp('Pointer', { sizes: [{ width: 500, height: 500 }], stretchable: true });
  }
}
