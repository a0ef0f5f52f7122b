import type { SipPhone } from '#api/messages/devices';
import type { TranslateService } from '#foundation/contract/texts';

/** As whoever sets up the phone will type it. */
export const credentialsOf = ({ account, name, password }: SipPhone, texts: TranslateService): string =>
  [
    name,
    `SIP-Account: ${account ?? ''}`,
    `${texts.getTranslation('field.password')}: ${password ?? ''}`,
  ].join('\n');
