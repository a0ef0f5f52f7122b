/*
 * Gives a phone key buttons to move it up or down, to cut it and to paste onto it. Each button
 * leads to a request that goes through wait, which locks the buttons meanwhile. The clipboard is
 * provided in root, so all rows share it: what one row cuts another can paste, and a running
 * request disables the buttons of every row. Nothing here changes the rows themselves.
 */
import { Component, Injectable, inject, input, signal } from '@angular/core';
import { ButtonConfigurationClientService } from '../../../api/clients/entities';
import { ApiClientService } from '../../../api/contract/api-client';
import {
  type ButtonConfiguration,
  ButtonConfigurationActionRequest,
  ButtonConfigurationRequest,
} from '../../../api/messages/autoconfig-devices';
import { DaoUpdateRequest } from '../../../api/messages/data-access';
import { EqualityHelper } from '../../../foundation/contract/equality';
import { getLogger } from '../../../foundation/contract/logging';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';

const log = getLogger('PhoneKeys');

/**
 * What pasting may carry over. The id and the device are not among these, so the target keeps
 * both.
 */
const content = ['name', 'sipPhoneId', 'routeId', 'teamId', 'groupId', 'number', 'buttonType'] as const;

/** Writes what one key does over what another one did; the key itself stays the same. */
export function pasteRequest(cut: ButtonConfiguration, target: ButtonConfiguration): DaoUpdateRequest {
  // Works on a copy, so the clipboard keeps its own id and can be pasted again. Only differing
  // fields are named: if cut and target differ just in their numbers, 10 and 20, updateFields is
  // ['number'].
  const updateData = Object.assign(cut.deepCopy(), { id: target.id });
  return DaoUpdateRequest.of({
    requestType: 'Update',
    request: ButtonConfigurationRequest.of({ autoconfigDeviceId: target.autoconfigDeviceId }),
    ids: [target.id],
    updateData,
    updateFields: content.filter((field) => !EqualityHelper.equals(cut[field], target[field])),
  });
}

/** What was cut last; it can be pasted into several keys. */
@Injectable({ providedIn: 'root' })
class KeyClipboard {
  readonly cut = signal<ButtonConfiguration | undefined>(undefined);
  readonly busy = signal(false);
}

/** Moves what a key does to another place. The list follows when the server has done it. */
@Component({
  selector: 'move-key',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'line', '(click)': '$event.stopPropagation()' },
  template: `
    @for (action of actions; track action.name) {
      @if (action.name !== 'paste' || clipboard.cut()) {
        <button
          class="btn btn-icon btn-quiet btn-s"
          type="button"
          [text-tooltip]="'buttonConfiguration.' + action.name | translate"
          [disabled]="clipboard.busy()"
          (click)="action.run()"
        >
          <i [class]="'icon icon-' + action.icon" aria-hidden="true"></i>
        </button>
      }
    }
  `,
  styles: ':host { --gap: 0; }',
})
export class MoveKeyComponent {
  readonly row = input.required<ButtonConfiguration>();
  readonly value = input<unknown>();

  protected readonly clipboard = inject(KeyClipboard);
  private readonly service = new ButtonConfigurationClientService(inject(ApiClientService));
  /**
   * The name completes the translation key and marks paste, which the template shows only with
   * something in the clipboard. Each function reads the row when it is pressed.
   */
  protected readonly actions = [
    { name: 'up', icon: 'up', run: () => this.perform('MoveUp') },
    { name: 'down', icon: 'down', run: () => this.perform('MoveDown') },
    { name: 'cut', icon: 'copy', run: () => this.cut() },
    { name: 'paste', icon: 'inbox', run: () => this.paste() },
  ];

  private cut(): Promise<void> {
    // Taken before the deletion is sent, as the list may no longer hold this row afterwards.
    this.clipboard.cut.set(this.row());
    return this.perform('Delete');
  }

  private perform(action: 'MoveUp' | 'MoveDown' | 'Delete'): Promise<void> {
    const buttonConfigurationId = this.row().id;
    const request = ButtonConfigurationActionRequest.of({ buttonConfigurationId, action });
    return this.wait(`${action} ${buttonConfigurationId}`, () => this.service.performAction(request));
  }

  private async paste(): Promise<void> {
    const cut = this.clipboard.cut();
    if (cut)
      await this.wait(`Paste ${this.row().id}`, () => this.service.update(pasteRequest(cut, this.row())));
  }

  private async wait(name: string, send: () => Promise<unknown>): Promise<void> {
    this.clipboard.busy.set(true);
    // A rejection is logged and goes no further, so the next line unlocks the buttons after a
    // failed request, too.
    await send().catch((reason: unknown) => log.reason(name, reason)());
    this.clipboard.busy.set(false);
  }
}
