import { expect, it } from 'vitest';
import { FaxMessage } from '#api/messages/call-history';
import { OutgoingFaxMessage } from '#api/messages/outgoing-faxes';
import { faxStatusMessage } from './fax-status';
import { targetNumbersOf } from './send-fax.component';

const texts = {
  getTranslation: (key: string) => key,
  getTranslationIfExists: (key: string) => (key.endsWith('.Busy') ? 'Besetzt' : key),
};

it.each([
  [{ processed: true, errorKey: 'OK' }, 'outgoingFaxMessages.error.Ok'],
  [{ sending: true }, 'outgoingFaxMessages.sending'],
  [{ stopped: true }, 'outgoingFaxMessages.stopped'],
  [{ error: true, errorKey: 'Busy' }, 'Besetzt'],
  [{ error: true, errorMsg: 'Call FAILED' }, 'outgoingFaxMessages.error.CallFailed'],
  [{ error: true, errorMsg: 'Kein Papier' }, 'Kein Papier'],
])('says what became of a fax: %j', (fields, text) => {
  expect(faxStatusMessage(texts, OutgoingFaxMessage.of(fields))).toBe(text);
});

it.each([
  [{ success: true }, 'outgoingFaxMessages.error.Ok'],
  [{ errorKey: 'Busy' }, 'Besetzt'],
  [{ errorMessage: 'call failed' }, 'outgoingFaxMessages.error.CallFailed'],
])('says what became of one attempt: %j', (fields, text) => {
  expect(faxStatusMessage(texts, FaxMessage.of(fields))).toBe(text);
});

it('takes one number from each line that has one', () => {
  expect(targetNumbersOf('0231 55010\r\n\n  \nFax: 030 12–34 ')).toEqual(['0231 55010', '030 12-34']);
});
