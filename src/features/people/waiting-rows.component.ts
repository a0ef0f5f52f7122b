import { Component } from '@angular/core';
import { StillMissingComponent } from '#ui/frame/shared/still-missing.component';
import { TranslatePipe } from '#ui/widgets/translate';

/** Stands in for a list of people or rooms that takes its time to come. */
@Component({
  selector: 'waiting-rows',
  imports: [StillMissingComponent, TranslatePipe],
  template: `
    <div role="status" [attr.aria-label]="'generic.loading' | translate">
      @for (width of [70, 55, 80]; track width) {
        <div class="row">
          <span class="skeleton avatar"></span>
          <span class="row-main"><span class="skeleton" [style.width.%]="width"></span></span>
        </div>
      }
    </div>
    <still-missing text="people.list.late" />
  `,
})
export class WaitingRowsComponent {}
