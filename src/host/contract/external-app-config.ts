/** A program that administrators have started on a call, with placeholders such as "%sourceNumber%" in its texts. */
export interface ConfiguredCommand {
  readonly executable?: string;
  readonly args?: readonly string[];
}

/** Which calls are shown outside the window that they belong to. */
export const callNotificationOptions = ['None', 'Incoming', 'All'] as const;
export type CallNotificationOption = (typeof callNotificationOptions)[number];

/** What a company's administrators have set for this computer or user; it overrules the user's own settings. */
export interface ExternalAppConfig {
  readonly osIdleTimeoutMsecs?: number;
  readonly osExtendedIdleTimeoutMsecs?: number;

  readonly executeFileOnIncomingOwnCalls?: ConfiguredCommand;
  /** For the calls of every line that the user sees. */
  readonly executeFileOnIncomingAllCalls?: ConfiguredCommand;
  readonly executeFileOnOwnCallsAccepted?: ConfiguredCommand;
  readonly executeFileOnOwnCallsEnded?: ConfiguredCommand;

  /** No window opens by itself: not after the login, and not when it rings. */
  readonly stayInBackground?: boolean;
  readonly callNotification?: CallNotificationOption;
  readonly autoAnswerAllowed?: boolean;
  /** Updates are told of, and installed by others. */
  readonly autoUpdateAsInfo?: boolean;
  /** The server whose branding is shown before anybody has chosen one. */
  readonly defaultUrl?: string;
  readonly ringToneSoftPhone?: boolean;
  readonly ringToneDeskPhone?: boolean;
  /** Whether each local address book may be used, by the name of its driver. */
  readonly localAddressbookDrivers?: { readonly [Driver in 'Outlook' | 'MacContacts' | 'MsGraph']?: boolean };
  /** As the company has registered this application with Microsoft; without it, accounts cannot be connected. */
  readonly msGraph?: {
    readonly clientId?: string;
    readonly tenantId?: string;
    /** Also those that the company shares. */
    readonly orgContacts?: boolean;
  };
}
