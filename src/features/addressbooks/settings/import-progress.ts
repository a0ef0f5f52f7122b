import type { ImportProgress } from '#host/contract/addressbooks';

/** Nothing, as long as it can't be told. */
export function getImportProgressPercent(progress: ImportProgress | undefined): number | undefined {
  if (progress?.status !== 'Running' || !progress.estimatedEntries) return undefined;
  const done = progress.entriesInCompletedAddressbooks + progress.importedInThisAddressbook;
  const percent = Math.ceil((100 * done) / progress.estimatedEntries);
  return percent > 0 && done <= progress.estimatedEntries ? percent : undefined;
}
