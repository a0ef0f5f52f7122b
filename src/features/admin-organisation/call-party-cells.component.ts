import { Component, input } from '@angular/core';
import type { VoipCallRow } from '#api/messages/voip-calls';
import { CallPartyDisplayComponent } from '#features/timeline/shared/call-party-display.component';
import type { TableCell } from '#ui/forms/contract/entity-screen';

/** Who has called. */
@Component({
  selector: 'caller-cell',
  imports: [CallPartyDisplayComponent],
  template: '@if (row().sourceParticipant; as party) { <call-party-display [party]="party" /> }',
})
export class CallerCellComponent implements TableCell<VoipCallRow> {
  readonly row = input.required<VoipCallRow>();
  readonly value = input<unknown>();
}

/** All who were called. */
@Component({
  selector: 'called-cell',
  imports: [CallPartyDisplayComponent],
  host: { '[title]': 'value()' },
  template: `
    @for (party of row().targetParticipants; track $index) {
      <call-party-display [party]="party" [answered]="!!row().voipCall?.ack" />{{ $last ? '' : ', ' }}
    }
  `,
})
export class CalledCellComponent implements TableCell<VoipCallRow> {
  readonly row = input.required<VoipCallRow>();
  readonly value = input<unknown>();
}
