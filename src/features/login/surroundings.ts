import { InjectionToken } from '@angular/core';
import { EmbeddedInfo } from '#foundation/contract/client';
import { WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { forgetParameters } from '#ui/frame/shared/address';

/** What the page's own address and its window say about the login. */
export interface LoginSurroundings {
  /** In an installed application people choose their server, and stay logged in unless they say otherwise. */
  readonly installed: boolean;
  /** Teams lets no provider's page into its own window. */
  readonly inTeams?: boolean;
  /** From a link in a mail: the right to choose a new password. */
  readonly resetId?: string;
  /** From an invitation: what a guest is let in with. */
  readonly guest?: { readonly data: string; readonly signature: string };
  /** Offers to log in as somebody else, for those who help them. */
  readonly loginAs: boolean;
}

function readSurroundings(query: string, installed: boolean): LoginSurroundings {
  const parameters = new URLSearchParams(query);
  const data = parameters.get('guestData');
  const signature = parameters.get('guestDataSig');
  return {
    installed,
    resetId: parameters.get('resetId') || undefined,
    guest: data && signature ? { data, signature } : undefined,
    loginAs: parameters.get('loginAs') === 'true',
  };
}

/** Whoever has logged in needs it no more, and is not to be asked about it after a reload. */
export const forgetLoginLink = () => forgetParameters(['guestData', 'guestDataSig', 'resetId']);

export const loginSurroundings = new InjectionToken<LoginSurroundings>('LoginSurroundings', {
  factory: () => ({
    ...readSurroundings(
      location.search,
      !WindowHelper.inWindow('Browser') || MobileNativeHelper.mobileNative,
    ),
    inTeams: EmbeddedInfo.embeddedType === 'Teams',
  }),
});
