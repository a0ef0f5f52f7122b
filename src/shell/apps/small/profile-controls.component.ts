import { Component, inject } from '@angular/core';
import { EventDispatcher } from '#foundation/contract/events';
import { AppRef } from '#ui/frame/contract/layout';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';

/** What can be done with a profile; whoever opened it does it, and closes this. */
@Component({
  selector: 'profile-controls',
  imports: [KeyListDirective, KeyListItemDirective, TranslatePipe],
  template: `
    <div class="menu" role="menu" ui-key-list>
      <button class="menu-item" type="button" role="menuitem" ui-key-item (click)="onSaveAs.trigger(app)">
        {{ 'profile.saveAs' | translate }}
      </button>
      <button class="menu-item tone-danger" type="button" role="menuitem" ui-key-item (click)="onDelete.trigger(app)">
        {{ 'profile.delete' | translate }}
      </button>
    </div>
  `,
})
export class ProfileControlsComponent {
  readonly onSaveAs = new EventDispatcher<AppRef>();
  readonly onDelete = new EventDispatcher<AppRef>();
  protected readonly app = inject(AppRef);

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 150 }] });
  }
}
