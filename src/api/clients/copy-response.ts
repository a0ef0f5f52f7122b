import type { Copy } from '#foundation/contract/messaging';
import type { Message } from '../contract/messages';
import { DaoQueryResponse, ResponseListUpdate } from '../messages/data-access';

/** The copy function of answers whose rows need one of their own, as a port keeps no classes. */
export function copyOfQueryResponse<Row extends Message>(copyRow: Copy<Row>): Copy<DaoQueryResponse> {
  return ({ full, changed, ...rest }) =>
    DaoQueryResponse.of({
      ...DaoQueryResponse.deepCopy(rest),
      full: full?.map((row) => copyRow(row as Row)),
      changed: changed?.map((row) => {
        const entity = row?.entity && copyRow(row.entity as Row);
        return row && ResponseListUpdate.of({ index: row.index, entity });
      }),
    });
}
