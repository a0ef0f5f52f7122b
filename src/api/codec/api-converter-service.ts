import { Cancel, ErrorMessage, Query, QueryContent, Response } from '../messages/envelope';
import { isObject, readTagged } from './dispatch';
import { readJson, writeJson } from './json';
import { Message } from './message';

/** An object that knows its own JSON form. */
interface ToJson {
  toJson(): unknown;
}

/**
 * The JSON form of everything that travels to or from the server. It keeps no state, and knows the contents that have been
 * loaded: a login needs few of them, the session behind it brings `messages/all`.
 */
export class ApiConverterService {
  fromJsonStr(text: string | undefined): unknown {
    return text ? this.fromJson(JSON.parse(text)) : undefined;
  }

  fromJson(json: unknown): unknown {
    if (Array.isArray(json)) return json.map((item) => this.fromJson(item));
    return isObject(json) ? this.fromJsonObj(json) : (json ?? undefined);
  }

  fromJsonObj(json: object): unknown {
    if (Array.isArray(json)) return json.map((item) => this.fromJsonObj(item));
    return readTagged(json) ?? readEnvelope(json);
  }

  toJsonStr(value: unknown): string {
    return value instanceof Message ? writeJson(value) : (JSON.stringify(this.toJson(value)) ?? 'null');
  }

  toJson(value: unknown): unknown {
    if (value instanceof Set) return this.toJson([...value]);
    if (Array.isArray(value)) return value.map((item) => this.toJson(item));
    if (value instanceof Map) {
      return Object.fromEntries([...value].map(([key, item]) => [this.toJson(key), this.toJson(item)]));
    }
    return isObject(value) ? this.toJsonObj(value) : (value ?? undefined);
  }

  toJsonObj(value: object | undefined): unknown {
    if (value === undefined) return undefined;
    if (value instanceof Message) return JSON.parse(writeJson(value));
    if ('toJson' in value && typeof value.toJson === 'function') return (value as ToJson).toJson();
    throw new Error('toJsonObj is only available for api classes and classes implementing ToJson');
  }
}

/** The messages of the envelope are those without a type tag; each is known by a key that no other has. */
function readEnvelope(json: object): Message | undefined {
  if ('t' in json) return undefined;
  if ('cancel' in json) return readJson(Cancel, json);
  if ('p' in json) return readJson(Query, json);
  if ('st' in json) return readJson(Response, json);
  if ('error' in json) return readJson(ErrorMessage, json);
  return 'id' in json ? readJson(QueryContent, json) : undefined;
}
