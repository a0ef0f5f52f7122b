import type { AppType } from '#ui/frame/contract/layout';
import type { PopupSettings } from '#ui/frame/contract/popup';
import type { Vcard } from './vcards';

export interface DialCardOptions {
  readonly autoFocus?: 'DialoutButton' | 'FirstVcardLine';
  /** This card never dials by itself. */
  readonly noOneClickDial?: boolean;
  /** Shown with the name, such as the label of a quick dial key. */
  readonly additionalInfo?: string;
  /** What was typed to find the target; the number that matches is chosen. */
  readonly targetNumberMatch?: string;
  readonly avatarImageUrl?: string;
}

/** Whom a dial card shows, and which of the numbers it dials. */
export interface VcardPhoneNumber {
  readonly phoneNumber?: string;
  readonly personId?: number;
  readonly jid?: string;
  readonly companyId?: number;
  readonly routeId?: number;
  /** Of somebody whom the server doesn't know. */
  readonly vcard?: Vcard;
  readonly options?: DialCardOptions;
}

export const dialCardApp: AppType<VcardPhoneNumber> = {
  name: 'DialCardComponent',
  load: () => import('../dial-card/dial-card.component').then((file) => file.DialCardComponent),
  createSettings: () => ({}),
};

/** For the directives `clickPopup` and `hoverPopup`; the target is read when the popup opens. */
export const popupForDialCard = (target: () => VcardPhoneNumber | undefined): PopupSettings => ({
  info: () => {
    const settings = target();
    const { personId = 0, companyId = 0, routeId = 0, jid, phoneNumber } = settings ?? {};
    const known = personId > 0 || companyId > 0 || routeId > 0 || !!jid || !!phoneNumber;
    return known ? { type: dialCardApp, settings } : undefined;
  },
});
