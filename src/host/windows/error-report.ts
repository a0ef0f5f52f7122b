import type { ErrorReportRequest } from '../contract/windows';
import type { OutsideWindows } from './outside-windows';

/** What the host knows when something went wrong. */
export interface ReportFacts {
  readonly getLogMessages: () => readonly string[];
  /** How long messages between windows have taken. */
  readonly describeMessages: () => string;
}

/**
 * Shows the report form, which the server serves. It looks for its data at the window that opened it, so the data is
 * put there; the page itself gets no way to the host.
 */
export function createErrorReportWindow(
  windows: OutsideWindows,
  { reportUrl, reportToUrl, voipCalls, debugInfo, ...program }: ErrorReportRequest,
  { getLogMessages, describeMessages }: ReportFacts,
): void {
  const window = windows.openChromeWindow(reportUrl, { type: 'ErrorReport' });
  const errorReportData = {
    logData: getLogMessages().join('\n') || '-', // the form waits until each of its texts has arrived
    ...program,
    debugInfo: `${debugInfo}\n${describeMessages()}`,
    voipCallOptionIds: voipCalls.map(({ id }) => id),
    voipCallOptionLabels: voipCalls.map(({ label }) => label),
    voipCallId: null,
    voipCallDescription: null,
    errorReportUrl: reportToUrl,
    errorReportSentUrl: new URL('/', reportToUrl).href,
  };
  const page = window?.nativeWindow.webContents;
  page?.on('dom-ready', () => {
    if (URL.parse(page.getURL())?.origin !== new URL(reportUrl).origin) return;
    const script = `window.opener = ${JSON.stringify({ errorReportData })}; undefined`;
    page.executeJavaScript(script).catch(() => {}); // closed at once
  });
}
