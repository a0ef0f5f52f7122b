import { booleanAttribute, Component, input } from '@angular/core';

/** The head of what can be folded away: `<button type="button" ui-fold [open]="isOpen()" (click)="toggle()">Sales</button>`. */
@Component({
  selector: 'button[ui-fold]',
  host: { class: 'group-head', '[attr.aria-expanded]': 'open()' },
  template: `
    <i [class]="'icon icon-chevron-' + (open() ? 'down' : 'right')" aria-hidden="true"></i>
    <ng-content />
  `,
})
export class FoldComponent {
  readonly open = input(false, { transform: booleanAttribute });
}
