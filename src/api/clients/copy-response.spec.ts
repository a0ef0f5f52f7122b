import { expect, it } from 'vitest';
import { DaoQueryResponse, EntityDisplay, ResponseListUpdate } from '../messages/data-access';
import { SipPhone } from '../messages/devices';
import { copyOfQueryResponse } from './copy-response';

it('an answer that came through a port gets its classes back', () => {
  const response = DaoQueryResponse.of({
    queryTag: 3,
    full: [SipPhone.of({ id: 1 })],
    changed: [
      ResponseListUpdate.of({ index: 4, entity: SipPhone.of({ id: 2 }) }),
      ResponseListUpdate.of({ index: 5 }),
    ],
    referenced: [EntityDisplay.of({ type: 'Device', id: 1 })],
  });
  const arrived = structuredClone({ ...response }) as DaoQueryResponse;
  const copy = copyOfQueryResponse((phone: SipPhone) => SipPhone.of({ ...phone }))(arrived);
  expect(copy.equals(response)).toBe(true);
  expect([copy.full?.[0], copy.changed?.[0]?.entity]).toEqual([expect.any(SipPhone), expect.any(SipPhone)]);
});
