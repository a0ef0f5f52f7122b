/** Models of phones, by their names where the server has any, as the types themselves are short and technical. */
export const deviceTypeOptions = (types: ReadonlyMap<string, string | undefined> | undefined) =>
  [...(types ?? [])]
    .map(([value, label]) => ({ value, label: label || value || '---' }))
    .sort((a, b) => a.label.localeCompare(b.label));
