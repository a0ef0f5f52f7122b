/*
 * Stores named texts for each user and tells watching clients about new content. The nodes hold
 * the current content and version under a key of user, kind and name, and put is the one place
 * that writes them, for updates and for changes of the profile alike. Settings that were once
 * stored with the profile are also noted apart, with the content that belongs to each profile, so
 * that another profile can bring it back.
 */
import {
  UserSettingNodeContent,
  UserSettingNodeRequest,
  UserSettingNodeResponse,
  UserSettingNodeUpdateRequest,
  UserSettingNodeUpdateResponse,
} from '#api/messages/user-lists';
import { EventDispatcher, type IEvent } from '#foundation/contract/events';
import { type Exchange, type Handler, Refusal } from './exchange';

/** Whose settings, and of which kind. */
type Owner = Pick<UserSettingNodeRequest, 'userId' | 'nodeType'>;

/** Somebody has another profile now, by its id. */
export interface ProfileChange {
  readonly personId: number;
  readonly before: number;
  readonly after: number;
  /** A new one begins with all that holds already. */
  readonly isLoaded: boolean;
}

/** A setting that goes with the profile. */
interface InProfile {
  readonly personId?: number;
  /** What each profile brings back; the others bring back how it was at first. */
  readonly kept: Map<number, string | undefined>;
  /**
   * Serves the profiles that have no entry in kept.
   */
  readonly atFirst?: string;
}

/** Everybody's own settings: named texts with versions, so that two devices never overwrite each other unseen. */
export function settings(profileChanged: IEvent<ProfileChange>): [string, Handler][] {
  const nodes = new Map<string, UserSettingNodeContent>();
  const changed = new EventDispatcher<string>();
  const inProfile = new Map<string, InProfile>();
  const put = (key: string, nodeName: string | undefined, content: string | undefined) => {
    const version = (nodes.get(key)?.version ?? 0) + 1;
    nodes.set(key, UserSettingNodeContent.of({ nodeName, content, version }));
    // The node must be stored before this, because the listeners read it from the Map by its key.
    changed.trigger(key);
    return version;
  };
  profileChanged.on(({ personId, before, after, isLoaded }) => {
    for (const [key, { personId: owner, kept, atFirst }] of inProfile) {
      if (owner !== personId) continue;
      const node = nodes.get(key);
      // What holds now is kept for the profile that is being left, also when it is a new one that
      // is selected and nothing gets loaded.
      kept.set(before, node?.content);
      // Asks with has, because an undefined content may have been kept on purpose and differs from
      // no entry at all.
      const content = kept.has(after) ? kept.get(after) : atFirst;
      if (isLoaded && content !== node?.content) put(key, node?.nodeName, content);
    }
  });
  const keyOf = ({ userId, nodeType }: Owner, name: string) => [userId, nodeType, name].join(' ');

  const read: Handler = (request, exchange) => {
    if (!(request instanceof UserSettingNodeRequest))
      throw new Refusal('INVALID_QUERY', 'Name the settings.');
    const owner = ownerOf(request, exchange);
    const respond = (updates: UserSettingNodeContent[]) => UserSettingNodeResponse.of({ ...owner, updates });
    const watched = exchange.remember(() => {
      const keys = new Set<string>();
      // The node is there for sure, since put stores it before it triggers.
      const stop = changed.on((key) => keys.has(key) && exchange.answer(respond([nodes.get(key)!])));
      exchange.onEnd(stop);
      return keys;
    });
    // Names are taken off before the wanted ones are added, so a name in both lists ends up
    // watched.
    for (const name of request.unsubscribe ?? []) watched.delete(keyOf(owner, name));
    const wanted = [...(request.subscribeNodeNames ?? [])];
    for (const [name] of wanted) watched.add(keyOf(owner, name));
    // A client that knows version 1 of a node at version 3 gets the node, one that knows version 3
    // gets nothing. Names without a node are left out but are watched already.
    return respond(
      wanted
        .map(([name, version]) => ({ version, node: nodes.get(keyOf(owner, name)) }))
        .flatMap(({ version, node }) => (node && node.version !== version ? node : [])),
    );
  };

  const write: Handler = (request, exchange) => {
    if (!(request instanceof UserSettingNodeUpdateRequest))
      throw new Refusal('INVALID_QUERY', 'Name the setting.');
    const { nodeName = '', previousVersion, newContent: content } = request;
    const owner = ownerOf(request, exchange);
    const key = keyOf(owner, nodeName);
    const before = nodes.get(key);
    const version = before?.version ?? 0;
    const respond = (result: UserSettingNodeUpdateResponse['result'], newVersion: number) =>
      UserSettingNodeUpdateResponse.of({ ...owner, nodeName, result, newVersion });

    // Comes before the check of the version, so a device that sends what holds already gets
    // 'Unchanged' even if its version is old.
    if (before?.content === content) return respond('Unchanged', version);
    if (previousVersion !== version) return respond('ConcurrentModificationError', version);
    const personId = exchange.asker.login?.account.user.userPersonId;
    // Noted once for each setting. If it existed before, its old content counts as the first one,
    // otherwise the content that arrives now. Later updates without the flag leave it with the
    // profiles.
    if (request.storeInProfile && !inProfile.has(key))
      inProfile.set(key, { personId, kept: new Map(), atFirst: before?.content ?? content });
    return respond('Ok', put(key, nodeName, content));
  };

  return [
    ['/access/userSettingsNodes/query', read],
    ['/access/userSettingsNodes/update', write],
  ];
}

/**
 * A missing user id, or 0, means the asker. The result carries the id of the asker in any case, so
 * all devices of a user arrive at the same keys.
 */
function ownerOf({ userId, nodeType }: Owner, { asker }: Exchange): Owner {
  const own = asker.login?.account.user.userId ?? 0;
  if (userId && userId !== own)
    throw new Refusal('ACCESS_DENIED', 'These are the settings of somebody else.');
  return { userId: own, nodeType };
}
