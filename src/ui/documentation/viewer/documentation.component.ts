import { Component, inject } from '@angular/core';
import { AppRef } from '../../shell/contract/layout';

@Component({ selector: 'docu-app', template: '' })
export class DocumentationComponent {
  constructor() {
    inject(AppRef).setTitle('app.documentation', undefined, 'icon-help');
  }
}
