interface FileFacts {
  readonly name: string;
  readonly type: string;
}

export const FileFilter = {
  /** The filter is that of a file field: endings and types, as in ".pdf, image/*"; without one, every file will do. */
  isFileFilterMatch(file: FileFacts | undefined, filter: string | undefined): boolean {
    if (!file) return false;
    const entries = (filter ?? '').toLowerCase().split(',');
    const wanted = entries.map((entry) => entry.trim().replace(/\*$/, '')).filter(Boolean);
    const [name, type] = [file.name.trim().toLowerCase(), file.type.trim().toLowerCase()];
    return !filter?.trim() || wanted.some((entry) => type.startsWith(entry) || name.endsWith(entry));
  },

  /** The same for the list of stored documents, which has types and endings apart. */
  toDocumentFilter(filter: string) {
    const entries = [...new Set(filter.split(',').map((entry) => entry.trim()))].filter(Boolean);
    const mimeTypes = entries.filter((entry) => entry.indexOf('/') > 0);
    const extensions = entries.filter((entry) => !mimeTypes.includes(entry));
    return { ...(mimeTypes.length && { mimeTypes }), ...(extensions.length && { extensions }) };
  },
};
