import { Component } from '@angular/core';
import edition from '#assets/branding/edition.json';

/** The edition's sign and name; it stands on ink. */
@Component({
  selector: 'logo',
  host: { class: 'line' },
  template: `<img class="product-sign" src="assets/branding/logo.svg" alt="" /><strong>{{ name }}</strong>`,
  styles: '.product-sign { height: 1.5em; }',
})
export class LogoComponent {
  protected readonly name = edition.name;
}
