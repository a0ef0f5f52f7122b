import { call, describeService, oneWay } from '#foundation/contract/messaging';

/** Which timeline the host wants to see. */
export type TimelineRequest =
  | { readonly kind: 'own' }
  | { readonly kind: 'calls' }
  | { readonly kind: 'settings'; readonly settings: Readonly<Record<string, unknown>> }
  | { readonly kind: 'chat'; readonly jid: string; readonly room: boolean };

/**
 * What the host asks of a main window, which serves it under its own id. The Login window is given links, the Call
 * window can search.
 */
export abstract class MainWindowService {
  abstract openContacts(searchTerm: string, listType?: string): void;
  abstract openDocumentation(file: string, chapter?: string): void;
  /** A link of the edition's own scheme. */
  abstract openAppUrl(url: string): void;
  abstract openUser(userId: number): void;
  abstract openSettings(section?: string, profileOnly?: boolean): void;
  abstract openTimeline(timeline: TimelineRequest): void;
  /** True when this window shows that timeline already and has brought it to the front. */
  abstract focusTimeline(timeline: TimelineRequest): Promise<boolean>;
  abstract focusGlobalSearch(): void;
  /** From the user's line with the number `source`, if there is one. */
  abstract startCall(target: string, source?: string): void;
  /** False when there was no tab to close. */
  abstract closeCurrentTab(): Promise<boolean>;
}

export const mainWindowDescription = describeService(MainWindowService, 'mainWindow', {
  openContacts: oneWay(),
  openDocumentation: oneWay(),
  openAppUrl: oneWay(),
  openUser: oneWay(),
  openSettings: oneWay(),
  openTimeline: oneWay(),
  focusTimeline: call(),
  focusGlobalSearch: oneWay(),
  startCall: oneWay(),
  closeCurrentTab: call(),
});
