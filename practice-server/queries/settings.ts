import {
  UserSettingNodeContent,
  UserSettingNodeRequest,
  UserSettingNodeResponse,
  UserSettingNodeUpdateRequest,
  UserSettingNodeUpdateResponse,
} from '#api/messages/user-lists';
import { EventDispatcher } from '#foundation/contract/events';
import { type Exchange, type Handler, Refusal } from './exchange';

/** Whose settings, and of which kind. */
type Owner = Pick<UserSettingNodeRequest, 'userId' | 'nodeType'>;

/** Everybody's own settings: named texts with versions, so that two devices never overwrite each other unseen. */
export function settings(): [string, Handler][] {
  const nodes = new Map<string, UserSettingNodeContent>();
  const changed = new EventDispatcher<string>();
  const keyOf = ({ userId, nodeType }: Owner, name: string) => [userId, nodeType, name].join(' ');

  const read: Handler = (request, exchange) => {
    if (!(request instanceof UserSettingNodeRequest))
      throw new Refusal('INVALID_QUERY', 'Name the settings.');
    const owner = ownerOf(request, exchange);
    const respond = (updates: UserSettingNodeContent[]) => UserSettingNodeResponse.of({ ...owner, updates });
    const watched = exchange.remember(() => {
      const keys = new Set<string>();
      const stop = changed.on((key) => keys.has(key) && exchange.answer(respond([nodes.get(key)!])));
      exchange.onEnd(stop);
      return keys;
    });
    for (const name of request.unsubscribe ?? []) watched.delete(keyOf(owner, name));
    const wanted = [...(request.subscribeNodeNames ?? [])];
    for (const [name] of wanted) watched.add(keyOf(owner, name));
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

    if (before?.content === content) return respond('Unchanged', version);
    if (previousVersion !== version) return respond('ConcurrentModificationError', version);
    nodes.set(key, UserSettingNodeContent.of({ nodeName, content, version: version + 1 }));
    changed.trigger(key);
    return respond('Ok', version + 1);
  };

  return [
    ['/access/userSettingsNodes/query', read],
    ['/access/userSettingsNodes/update', write],
  ];
}

function ownerOf({ userId, nodeType }: Owner, { asker }: Exchange): Owner {
  const own = asker.login?.account.user.userId ?? 0;
  if (userId && userId !== own)
    throw new Refusal('ACCESS_DENIED', 'These are the settings of somebody else.');
  return { userId: own, nodeType };
}
