import type { Logger } from '#foundation/contract/logging';
import {
  jsonToPolyDeviceInfo,
  jsonToSpokesContact,
  jsonToSpokesError,
  jsonToSpokesEvent,
  type PolyResponse,
  SpokesResponseType as Type,
} from './answers';

type Json = Readonly<Record<string, unknown>>;
type Convert = (result: unknown) => unknown;

const plain: Convert = (result) => result;
const listOf =
  (convert: (json: Json) => unknown): Convert =>
  (result) =>
    Array.isArray(result) ? result.map(convert) : [];

const converters: Readonly<Record<number, Convert>> = {
  [Type.Bool]: plain,
  [Type.Integer]: plain,
  [Type.DeviceInfo]: (result) => jsonToPolyDeviceInfo(result as Json | undefined),
  [Type.DeviceInfoArray]: listOf(jsonToPolyDeviceInfo),
  [Type.DeviceEventArray]: listOf(jsonToSpokesEvent),
  [Type.SessionHash]: plain,
  [Type.String]: plain,
  [Type.Plain]: plain,
  [Type.CallStateArray]: listOf(plain),
  [Type.ContactArray]: listOf(jsonToSpokesContact),
  [Type.StringArray]: listOf(plain),
};

/** Reads what the hub answers, each type in its own way. */
export class PolyConverterService {
  constructor(private readonly log: Logger) {}

  jsonToPoly(json: Json | null | undefined): PolyResponse | undefined {
    if (!json) return undefined;
    const head = {
      type: json.Type as number | undefined,
      typeName: json.Type_Name as string | undefined,
      description: json.Description as string | undefined,
    };
    if (json.isError === true) {
      return { ...head, isError: true, err: jsonToSpokesError(json.Err as Json | undefined) };
    }
    const convert = converters[head.type ?? Type.Unknown];
    if (!convert) this.log.w('Invalid object type sent')();
    return { ...head, isError: false, result: convert?.(json.Result) };
  }
}
