// @vitest-environment node
import { expect, it } from 'vitest';
import { VoipDomainDetails } from '#api/messages/voip-domains';
import { type RetentionField, retentionOf } from './retention';

it.each<[RetentionField, own: number, server: number, days: number | undefined, isTooLong: boolean]>([
  ['retainCallRecordingDays', 30, 10, 10, true],
  ['retainCallRecordingDays', 0, 10, 10, false],
  ['retainCallRecordingDays', 5, 0, 5, false],
  ['retainCallRecordingDays', 0, 0, undefined, false],
  ['retainVoipCallDays', 120, 90, 120, false],
  ['retainVoipCallDays', 0, 90, 90, false],
])('%s: %i days of the domain and %i of the server', (field, own, server, days, isTooLong) => {
  const details = VoipDomainDetails.of({
    callRecordingCleanerEnabled: true,
    voipCallCleanerEnabled: true,
    globalRetainCallRecordingDays: server,
    globalRetainVoipCallDays: server,
  });
  expect(retentionOf(field, details, own)).toMatchObject({ days, isTooLong });
  expect(retentionOf(field, new VoipDomainDetails(), own)).toMatchObject({ days: undefined, deletes: false });
});
