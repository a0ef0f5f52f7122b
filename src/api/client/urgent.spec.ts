import { expect, it } from 'vitest';
import { Query } from '../contract/envelope';
import { CallActionHangupRequest, CallActionInitiateCallRequest } from '../messages/call-actions';
import { GuestInvite, Invite } from '../messages/call-signals';
import {
  VoipSettingsDndUpdateRequest,
  VoipSettingsProfileLoadRequest,
  VoipSettingsProfileSaveRequest,
} from '../messages/telephony-settings-updates';
import { isUrgent } from './urgent';

it.each([
  [true, '/call/send', new Invite()],
  [true, '/call/send', new GuestInvite()],
  [true, '/call/action', new CallActionInitiateCallRequest()],
  [false, '/call/action', new CallActionHangupRequest()],
  [true, '/voip/settings', new VoipSettingsDndUpdateRequest()],
  [true, '/voip/settings', new VoipSettingsProfileLoadRequest()],
  [false, '/voip/settings', new VoipSettingsProfileSaveRequest()],
])('is %s that %s fails soon without a line with %o', (urgent, path, content) => {
  expect(isUrgent(Query.of({ path, content }))).toBe(urgent);
});
