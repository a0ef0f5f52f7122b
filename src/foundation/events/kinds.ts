import type { IDataEvent, ISettableDataEvent } from '../contract/events';

const awaits = ['awaitDefined', 'awaitTriggered', 'awaitChecked', 'awaitValue'];

export function instanceOfIDataEvent(value: unknown): value is IDataEvent<unknown> {
  if (typeof value !== 'object' || value === null) return false;
  const fields = value as Record<string, unknown>;
  return (
    'value' in value && 'triggered' in value && awaits.every((name) => typeof fields[name] === 'function')
  );
}

export function instanceOfISettableDataEvent(value: unknown): value is ISettableDataEvent<unknown> {
  return instanceOfIDataEvent(value) && typeof (value as { set?: unknown }).set === 'function';
}
