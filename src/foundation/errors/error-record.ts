import type { ErrorRecord } from '../contract/errors';
import { isDefined } from '../equality/presence';
import { RejectionReason, type RejectionReasonJson } from './rejection-reason';

type ToRecord = (error: unknown) => ErrorRecord | undefined;
type FromRecord = (type: string, record: ErrorRecord) => unknown;

const toRecord: ToRecord[] = [];
const fromRecord: FromRecord[] = [];

/** Lets the layers above add their own error classes without being known here. */
export function addCustomIpcErrorToJson(convert: ToRecord): void {
  toRecord.push(convert);
}

export function addCustomIpcErrorFromJson(convert: FromRecord): void {
  fromRecord.push(convert);
}

export function errorToJson(error: unknown): ErrorRecord {
  if (RejectionReason.isRejectionReason(error)) return { type: 'RejectionReason', err: error.toJson() };
  return firstAnswer(toRecord, (convert) => convert(error)) ?? { type: 'unknown', err: error };
}

/** `where` stands in for a failure that carries nothing. */
export function errorFromJson(where: string, record: ErrorRecord | undefined): unknown {
  if (!record) return where;
  const { type, err } = record;
  if (type === 'RejectionReason') return RejectionReason.fromJson(err as RejectionReasonJson);
  if (type === 'unknown') return isDefined(err) && err !== '' ? err : where;
  return firstAnswer(fromRecord, (convert) => convert(type, record)) ?? record;
}

function firstAnswer<C, R>(converters: readonly C[], ask: (convert: C) => R | undefined): R | undefined {
  for (const convert of converters) {
    const answer = ask(convert);
    if (answer !== undefined) return answer;
  }
  return undefined;
}
