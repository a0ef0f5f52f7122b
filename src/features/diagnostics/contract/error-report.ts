/** Lets the user look at what would be sent, describe the problem and send it. */
export abstract class ErrorReportService {
  /** `onError` gets the reason when the report cannot be shown. */
  abstract openErrorReportPage(onError?: (reason: unknown) => void): Promise<void>;
  /** What this window has logged lately. */
  abstract fetchLogData(): Promise<readonly string[]>;
}
