import type { IDataEvent } from '#foundation/contract/events';

/** Functions that not every server has. */
export type ServerFeature =
  | 'RoomConference'
  | 'NamedTimelineFilter'
  | 'CallHistoryResolvedContactIds'
  | 'CallHistoryCallsWithPersonIds'
  | 'CcDashboardGroups'
  | 'CallWhenOnline'
  | 'RoutePhoneStatusAgentIds'
  | 'CcDashboardIsExternal'
  | 'CallbackRequestEscalation'
  | 'AddParticipantToConference'
  | 'UiMode'
  | 'ClearBuddies';

/** Functions that are switched on for single servers, or while they are tried out. */
export type FeatureFlag =
  | 'EmbeddedApp'
  | 'headsetNoAudioWorkaround'
  | 'nativeApi'
  | 'masterDataExtended'
  | 'localContactList'
  | 'chatVotes'
  | 'chatTodoItems';

/** What the server at the other end can do. */
export abstract class AccessCheckerService {
  abstract readonly onReady: IDataEvent<boolean>;
  /** Apps are switched by their names. */
  abstract isEnabled(feature: ServerFeature | FeatureFlag | { readonly name: string }): boolean;
  abstract hasMinApiVersion(version: string): boolean;
}
