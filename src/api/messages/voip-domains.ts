/** What a company has agreed on for its telephony. */
import {
  bool,
  contents,
  entities,
  id,
  int32,
  int64,
  list,
  Message,
  one,
  optionalBool,
  optionalInt64,
  text,
} from '../codec/fields';
import { TimedDialplan } from './callbacks';
import { Tenant } from './contacts';

/** The telephony settings of one company. */
export class VoipDomain extends Message {
  static override className = 'VoipDomain';

  id = int64('id', 2);
  companyId = int64('co', 3);
  name = text('nam', 4);
  tariffId = int64('ta', 5);
  discountId = int64('di', 6);
  defaultCountryCode = text('cc', 7);
  dialPrefix = text('dp', 8);
  timedDialplans = list(TimedDialplan, 'tdp', 9);
  holidayCollectionId = int64('hc', 10);
  timezone = text('tz', 11);
  minimumOnlineAccounts = int32('mo', 12);
  /** How long the server keeps things; 0 leaves it to the server's own settings. */
  retainCallRecordingDays = int32('rcrd', 13);
  retainVoiceBoxMessageDays = int32('rcvd', 14);
  retainFaxMessageDays = int32('rcfd', 15);
  retainVoipCallDays = int32('rvcd', 16);
  retainChatMessageDays = int32('rcmd', 17);
  /** Each further extension adds to the wrap-up time, in place of starting it anew. */
  reworkingExtensionIncrementally = optionalBool('brei', 18);
  reworkingExtensionMs = optionalInt64('brem', 19);
}

/** With the server's own settings, which hold where the company has none. */
export class VoipDomainDetails extends Message {
  static override className = 'VoipDomainDetails';

  voipDomain = one(VoipDomain, 'vd', 2);
  tenantId = int64('tid', 3);
  globalRetainCallRecordingDays = int32('gcrd', 4);
  globalRetainVoiceBoxMessageDays = int32('gcrm', 5);
  globalRetainFaxMessageDays = int32('gcrf', 6);
  globalRetainChatMessageDays = int64('gcmd', 7);
  globalRetainVoipCallDays = int32('gcvp', 8);
  defaultReworkingExtensionIncremental = bool('drei', 9);
  defaultReworkingExtensionSec = int64('dres', 10);
  /** Whether the server deletes anything old at all. */
  chatMessageCleanerEnabled = bool('cce', 11);
  voiceBoxMessageCleanerEnabled = bool('vce', 12);
  faxMessageCleanerEnabled = bool('fce', 13);
  voipCallCleanerEnabled = bool('vcce', 14);
  callRecordingCleanerEnabled = bool('crce', 15);
  serializedId = id('serializedId', 16);

  get id() {
    return this.serializedId;
  }
}

export class VoipDomainRow extends Message {
  static override className = 'VoipDomainRow';
  static override wireOrder = [2, 4, 3];

  voipDomain = one(VoipDomain, 'voipDomain', 2);
  tenant = one(Tenant, 'tenant', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class VoipDomainRequest extends Message {
  static override className = 'VoipDomainRequest';
  static override tag = { vo: 'VoipDomainRequest' };
  static override wireOrder = [3, 2];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
}

contents({ 1460: VoipDomainDetails, 1461: VoipDomainRow, 1462: VoipDomainRequest });

entities({ 1485: VoipDomain });
