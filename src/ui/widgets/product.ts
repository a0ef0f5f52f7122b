import { Component } from '@angular/core';
import edition from '../../assets/branding/edition.json';

/** The edition's sign and name; it stands on ink. */
@Component({
  selector: 'ui-product',
  host: { class: 'line' },
  template: `<img class="product-sign" src="assets/branding/logo.svg" alt="" /><strong>{{ name }}</strong>`,
  styles: '.product-sign { height: 1.5em; }',
})
export class ProductComponent {
  protected readonly name = edition.name;
}
