import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';

const selections = [
  { label: 'app.events.displayedPeriod', choices: ['Today', 'This week', 'This month', 'All events'] },
  { label: 'app.events.confirmationStatus', choices: ['Yes', 'No', 'Maybe', 'Not decided'] },
];

/** Which events somebody wants to see; nothing follows these choices yet. */
@Component({
  selector: 'events-app-menu',
  imports: [TranslatePipe],
  host: { class: 'stack' },
  template: `
    @for (selection of selections; track selection.label) {
      <label class="field">
        <span class="label">{{ selection.label | translate }}</span>
        <span class="select">
          <select class="input">
            <option value="" disabled selected></option>
            @for (choice of selection.choices; track choice) {
              <option [value]="choice">{{ choice }}</option>
            }
          </select>
          <i class="icon icon-chevron-down" aria-hidden="true"></i>
        </span>
      </label>
    }
  `,
  styles: ':host { padding: var(--space-3) var(--space-4); }',
})
export class EventsMenuAppComponent {
  protected readonly selections = selections;

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.events.menu', undefined, 'icon-filter');
    app.setLayoutingPreferences({
      sizes: [
        { width: 250, height: 150 },
        { width: 210, height: 150 },
      ],
      stretchable: true,
      tabable: true,
    });
  }
}
