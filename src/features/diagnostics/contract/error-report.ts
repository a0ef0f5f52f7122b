import type { VoipCallOption } from '#host/contract/windows';

/** Lets the user look at what would be sent, describe the problem and send it. */
export abstract class ErrorReportService {
  /** `onError` gets the reason when the report cannot be shown; `about` is the call that it is about, if it is one. */
  abstract openErrorReportPage(onError?: (reason: unknown) => void, about?: VoipCallOption): Promise<void>;
  /** What this window has logged lately. */
  abstract fetchLogData(): Promise<readonly string[]>;
}
