import type { Send } from './log-forwarding';

const load = async () => {
  const [{ parseReportError }, { applyReplacements, besideScripts, SourceMaps }] = await Promise.all([
    import('../analyser/report'),
    import('../analyser/source-maps'),
  ]);
  const maps = new SourceMaps();
  return async (line: string) => {
    const pointers = parseReportError(line)?.stackInfo ?? [];
    return applyReplacements(line, await maps.getReplacements([besideScripts()], pointers, {}));
  };
};

/** For developers: stack traces name the places in the sources, which takes a moment longer. */
export function inSources(send: Send): Send {
  let loaded: ReturnType<typeof load> | undefined;
  return (level, line) => {
    if (!line.includes('.js:')) {
      send(level, line);
      return;
    }
    loaded ??= load();
    loaded
      .then((translate) => translate(line))
      .catch((failure) => `Failed to parse stacktrace: ${line}\nDue to ${failure}`)
      .then((text) => send(level, text));
  };
}
