import { Injectable, inject, signal } from '@angular/core';
import { ButtonConfigurationClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import {
  type ButtonConfiguration,
  ButtonConfigurationActionRequest,
  ButtonConfigurationRequest,
} from '#api/messages/autoconfig-devices';
import { DaoUpdateRequest, DaoUpdateResponse } from '#api/messages/data-access';
import { EqualityHelper } from '#foundation/contract/equality';
import type { RowAction } from '#ui/forms/contract/entity-screen';
import { injectRequest } from '#ui/frame/shared/request';

const content = ['name', 'sipPhoneId', 'routeId', 'teamId', 'groupId', 'number', 'buttonType'] as const;

/** Writes what one key does over what another one did; the key itself stays the same. */
export function pasteRequest(cut: ButtonConfiguration, target: ButtonConfiguration): DaoUpdateRequest {
  const updateData = Object.assign(cut.deepCopy(), { id: target.id });
  return DaoUpdateRequest.of({
    requestType: 'Update',
    request: ButtonConfigurationRequest.of({ autoconfigDeviceId: target.autoconfigDeviceId }),
    ids: [target.id],
    updateData,
    updateFields: content.filter((field) => !EqualityHelper.equals(cut[field], target[field])),
  });
}

/** Moves what keys do to other places. The list follows when the server has done it. */
@Injectable({ providedIn: 'root' })
class KeyMover {
  /** What was cut last; it can be pasted into several keys. */
  private readonly cutKey = signal<ButtonConfiguration | undefined>(undefined);
  private readonly request = injectRequest();
  private readonly service = new ButtonConfigurationClientService(inject(ApiClientService));

  actionsOf(key: ButtonConfiguration): readonly RowAction[] {
    if (this.request.running()) return [];
    const cut = this.cutKey();
    // Another phone has other accounts.
    const mayPaste = cut?.autoconfigDeviceId === key.autoconfigDeviceId;
    const paste = () => this.wait('paste', () => this.service.update(pasteRequest(cut!, key)));
    const actions = [
      { name: 'up', icon: 'up', click: () => this.perform('up', key, 'MoveUp') },
      { name: 'down', icon: 'down', click: () => this.perform('down', key, 'MoveDown') },
      { name: 'cut', icon: 'cut', click: () => this.cut(key) },
      ...(mayPaste ? [{ name: 'paste', icon: 'paste', click: paste }] : []),
    ];
    return actions.map(({ name, icon, click }) => ({
      labelKey: `buttonConfiguration.${name}`,
      iconCssClass: `icon-${icon}`,
      click: () => void click(),
    }));
  }

  private cut(key: ButtonConfiguration): Promise<boolean> {
    this.cutKey.set(key);
    return this.perform('cut', key, 'Delete');
  }

  private perform(
    name: string,
    { id: buttonConfigurationId }: ButtonConfiguration,
    action: 'MoveUp' | 'MoveDown' | 'Delete',
  ): Promise<boolean> {
    const request = ButtonConfigurationActionRequest.of({ buttonConfigurationId, action });
    return this.wait(name, () => this.service.performAction(request));
  }

  private wait(name: string, send: () => Promise<unknown>): Promise<boolean> {
    return this.request.run(async () => {
      const answer = await send();
      if (answer instanceof DaoUpdateResponse && !answer.success) throw answer;
    }, `buttonConfiguration.${name}`);
  }
}

export const keyActions = (key: ButtonConfiguration): readonly RowAction[] => inject(KeyMover).actionsOf(key);
