import { Component, signal, ViewEncapsulation } from '@angular/core';
import { BasicSamplesComponent } from './basics.component';
import { CallSamplesComponent } from './calls.component';
import { FloatingSamplesComponent } from './floating.component';
import { ListSamplesComponent } from './lists.component';
import { ViewSamplesComponent } from './views.component';

/** For developers: everything the design system has, light and dark, side by side. */
@Component({
  selector: 'ui-samples',
  imports: [
    BasicSamplesComponent,
    CallSamplesComponent,
    FloatingSamplesComponent,
    ListSamplesComponent,
    ViewSamplesComponent,
  ],
  template: `
    <header class="ink line">
      <h1 class="title grow">Bausteine</h1>
      <fieldset class="segments" aria-label="Dichte">
        @for (density of densities; track density.name) {
          <button type="button" [attr.aria-pressed]="density === used()" (click)="used.set(density)">
            {{ density.label }}
          </button>
        }
      </fieldset>
    </header>
    <main [class]="used().name">
      @for (scheme of schemes; track scheme.name) {
        <div [class]="'sheet ' + scheme.name">
          <h2 class="heading wide">{{ scheme.label }}</h2>
          <basic-samples [scheme]="scheme.name" />
          <list-samples />
          <floating-samples />
          <call-samples />
          <view-samples />
        </div>
      }
    </main>
  `,
  styleUrl: './samples.component.css',
  encapsulation: ViewEncapsulation.None,
})
export class SamplesComponent {
  protected readonly schemes = [
    { name: 'lightMode', label: 'Hell' },
    { name: 'darkMode', label: 'Dunkel' },
  ];
  protected readonly densities = [
    { name: '', label: 'Normal' },
    { name: 'density-compact', label: 'Dicht' },
    { name: 'density-touch', label: 'Berührung' },
  ];
  protected readonly used = signal(this.densities[0]!);
}
