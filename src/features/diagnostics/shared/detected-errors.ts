import { ErrorHandler, signal } from '@angular/core';

type DetectedError = 'any' | 'changeDetection';

/** What went wrong in this window without anybody having answered it. */
export const detectedErrors = signal<ReadonlySet<DetectedError>>(new Set());

/** A value that changed while it was being drawn; only development builds look for that. */
const isChangeDetectionError = (error: unknown) => /NG0?100\b/.test(String(error));

/** A part that could not be fetched: no report helps against a lost connection. */
const isLoadingError = (error: unknown) => /NG0?750\b/.test(String(error));

export function forgetErrors(): void {
  detectedErrors.set(new Set());
}

/** Remembers that there was an error, so that the user can report it. */
export class DetectingErrorHandler extends ErrorHandler {
  override handleError(error: unknown): void {
    super.handleError(error);
    if (isLoadingError(error)) return;
    const kind = isChangeDetectionError(error) ? 'changeDetection' : 'any';
    // The error may come out of the very drawing that would show it.
    queueMicrotask(() => detectedErrors.update((before) => new Set(before).add(kind)));
  }
}
