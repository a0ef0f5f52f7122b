import { Component, inject, signal } from '@angular/core';
import { KeyboardKeyComponent } from '#features/documentation/shared/keyboard-key.component';
import { KeyboardActionService } from '#ui/frame/contract/keyboard';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { nameTestApp } from './name-test-app';

/** Every key that does something now, in the order in which they are asked. */
@Component({
  selector: 'keyboard-legend',
  imports: [KeyboardKeyComponent, TranslatePipe],
  template: `
    <label class="line">
      <input class="switch" type="checkbox" role="switch" [checked]="extended()" (change)="extended.set(!extended())" />
      Extended hotkey info
    </label>
    <table class="table">
      <thead>
        <tr>
          <th>Key</th>
          <th>Description</th>
          @if (extended()) { <th>Event</th> <th>Priority</th> <th>Scope</th> <th>Enabled</th> }
        </tr>
      </thead>
      <tbody>
        @for (action of actions(); track $index) {
          @let bind = action.keyBind;
          <tr>
            <td>
              @if (bind.shiftKey) { <keyboard-key label="Shift" /> }
              @if (bind.ctrlKey) { <keyboard-key label="Ctrl" /> }
              @if (bind.altKey) { <keyboard-key label="Alt" /> }
              @if (bind.metaKey) { <keyboard-key label="⌘" /> }
              <keyboard-key [label]="bind.key" />
            </td>
            <td>{{ action.description | translate }}</td>
            @if (extended()) {
              <td>{{ action.actionType }}</td>
              <td>{{ action.priority }}</td>
              <td>{{ action.app?.appId ?? action.scope }}</td>
              <td>{{ action.enabled?.() ?? true }}</td>
            }
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: ':host { display: grid; align-content: start; gap: var(--space-4); padding: var(--space-4); }',
})
export class KeyboardLegendAppComponent {
  protected readonly actions = dataEventToSignal(inject(KeyboardActionService).onKeyboardActionRegister);
  protected readonly extended = signal(false);

  constructor() {
    nameTestApp('Keys');
  }
}
