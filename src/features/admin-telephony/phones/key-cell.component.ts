import { Component, computed, input } from '@angular/core';
import type { ButtonConfiguration } from '#api/messages/autoconfig-devices';
import type { TableCell } from '#ui/forms/contract/entity-screen';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';

/** Whom or what a key reaches; it never has more than one of them. */
@Component({
  selector: 'key-cell',
  imports: [EntityDisplayComponent],
  template: `
    @if (target(); as target) {
      <entity-display [disableClick]="true" [className]="target.className" [id]="target.id" />
    } @else { {{ row().number }} }
  `,
})
export class KeyCellComponent implements TableCell<ButtonConfiguration> {
  readonly row = input.required<ButtonConfiguration>();
  readonly value = input<unknown>();
  protected readonly target = computed(() => {
    const { groupId, routeId, sipPhoneId, teamId } = this.row();
    const targets = [
      { className: 'SipPhone', id: sipPhoneId },
      { className: 'Route', id: routeId },
      { className: 'Team', id: teamId },
      { className: 'Group', id: groupId },
    ];
    return targets.find(({ id }) => id > 0);
  });
}
