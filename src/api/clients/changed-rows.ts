/** What one answer changes at one place of a subscribed list; without an entity the row there is gone. */
export interface RowChange<Row> {
  readonly index: number;
  readonly entity?: Row;
}

/**
 * The rows after one answer of a subscribed list. The server counts on exactly this order: first the list grows to
 * at least as many rows as there are changes, then the changes are applied from the last one to the first.
 */
export function applyChangedRows<Row>(
  rows: readonly (Row | undefined)[],
  changes: readonly (RowChange<Row> | null | undefined)[],
): (Row | undefined)[] {
  const result = [...rows, ...changes.slice(rows.length).map((change) => change?.entity)];
  for (const change of changes.toReversed()) {
    if (!change) continue;
    if (change.entity) {
      while (result.length < change.index) result.push(undefined);
      result[change.index] = change.entity;
    } else {
      result.splice(change.index, 1);
    }
  }
  return result;
}
