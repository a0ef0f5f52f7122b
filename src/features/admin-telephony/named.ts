/** What belongs to a person is found by their name; anything else needs one of its own. */
export function nameMissing(name: unknown, named: object | undefined): string | undefined {
  const { personId } = (named ?? {}) as { readonly personId?: number };
  return String(name ?? '').trim() || personId ? undefined : 'entity.nameMissing';
}
