import type { ApiClientService } from '#api/contract/api-client';
import type { LoginService } from '#api/contract/login';
import type { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { clientPlatformLabel, environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import type { Language } from '#foundation/contract/texts';
import type { VoipCallOption, WindowManagementService } from '#host/contract/windows';
import { ErrorReportService } from '../contract/error-report';
import { responsiveness } from '../log/responsiveness';

const log = getLogger('ErrorReportService');

/** What the page of the report looks for at the window that opened it. */
export interface ErrorReportData {
  readonly errorReportUrl: string;
  readonly errorReportSentUrl: string;
  readonly clientVersion: string;
  readonly logData: string;
  readonly apiStats: string;
  readonly uiStats: string;
  readonly debugInfo: string;
  readonly voipCallOptionIds: readonly string[];
  readonly voipCallOptionLabels: readonly string[];
  readonly voipCallId: null;
  readonly voipCallDescription: null;
}

declare global {
  var errorReportData: ErrorReportData | undefined;
}

export interface ErrorReportSurroundings {
  readonly login: Pick<LoginService, 'baseUrl'>;
  readonly api: Pick<ApiClientService, 'onConnectionReady' | 'metrics'>;
  readonly language: () => Language;
  /** Absent in browsers, whose windows keep their own log. */
  readonly windows?: Pick<WindowManagementService, 'createErrorReportWindow'>;
  readonly logLines: () => readonly string[];
  readonly mayOfferCalls: () => boolean;
  readonly getVoipCallInfos: () => Promise<readonly VoipCallOption[]>;
  /** The app of a phone, which shows the report in a window of its own. */
  readonly phone?: Pick<NativeIntegrationService, 'openErrorReportWindow'>;
  /** False when the browser refuses. */
  readonly openPage: (url: string) => boolean;
}

/** The server has the pages beside the user interface. */
export function getErrorReportHtmlUrl(
  baseUrl: string | undefined,
  language: Language,
  { address = location.href, production = environment.production } = {},
): string {
  // A server on this machine has the pages, whichever server the user is logged in to.
  const base = new URL(address).host === 'localhost:8190' ? 'http://localhost:8190/' : baseUrl;
  if (!base) throw new Error("Can't determine error report HTML URL without base URL");
  const released = production || address.includes('/frontend/browser');
  const folder = released && !address.includes('/v2/frontend') ? 'frontend/browser/' : 'v2/frontend/';
  return `${base}${folder}assets/base/general/static/errorReport${language.toUpperCase()}.html`;
}

export class ErrorReportServiceImpl extends ErrorReportService {
  constructor(private readonly at: ErrorReportSurroundings) {
    super();
  }

  async openErrorReportPage(onError?: (reason: unknown) => void, about?: VoipCallOption): Promise<void> {
    try {
      const { login, language, windows, phone } = this.at;
      const reportUrl = getErrorReportHtmlUrl(login.baseUrl, language());
      const reportToUrl = `${login.baseUrl}v2/api/errorReport`;
      if (windows) {
        const voipCalls = await this.offeredCalls(about);
        await windows.createErrorReportWindow({
          reportUrl,
          reportToUrl,
          voipCalls,
          ...this.describeProgram(),
        });
      } else if (phone) {
        const calls = await this.offeredCalls(about);
        await phone.openErrorReportWindow({
          ...this.describeProgram(),
          logData: this.readLog(),
          errorReportUrl: reportToUrl,
          language: language(),
          voipCalls: calls.map(({ id, label: display }) => ({ id, display })),
        });
      } else {
        await this.showPage(reportUrl, reportToUrl, about);
      }
    } catch (error) {
      log.reason('Failed to open error report page', error)();
      onError?.(error);
    }
  }

  async fetchLogData(): Promise<readonly string[]> {
    return this.at.logLines();
  }

  /** Opened before anything is waited for, as browsers allow it only right after a click; the page waits for its data. */
  private async showPage(reportUrl: string, reportToUrl: string, about?: VoipCallOption): Promise<void> {
    const program = { ...this.describeProgram(), logData: this.readLog() };
    globalThis.errorReportData = undefined;
    if (!this.at.openPage(reportUrl)) throw new Error('Browser window error');
    const calls = await this.offeredCalls(about);
    globalThis.errorReportData = {
      ...program,
      errorReportUrl: reportToUrl,
      errorReportSentUrl: this.at.login.baseUrl ?? '',
      voipCallOptionIds: calls.map(({ id }) => id),
      voipCallOptionLabels: calls.map(({ label }) => label),
      voipCallId: null,
      voipCallDescription: null,
    };
  }

  private readLog(): string {
    const lines = this.at.logLines();
    if (!lines.length) throw new Error('No log data');
    return lines.join('\n');
  }

  private describeProgram() {
    const clientVersion = clientPlatformLabel();
    return {
      clientVersion,
      debugInfo: `Client version: ${clientVersion} UA ${navigator.userAgent}`,
      // The page waits until each of its texts has come.
      apiStats: this.at.api.metrics.toString().trim() || '-',
      uiStats: describePage(),
    };
  }

  /** The form has the last one chosen. */
  private async offeredCalls(about?: VoipCallOption): Promise<readonly VoipCallOption[]> {
    const { api, mayOfferCalls, getVoipCallInfos } = this.at;
    const recent = api.onConnectionReady.value && mayOfferCalls() ? await getVoipCallInfos() : [];
    return about ? [...recent.filter(({ id }) => id !== about.id), about] : recent;
  }
}

function describePage(): string {
  const open = Math.round(performance.now() / 1000);
  const size = `${document.querySelectorAll('*').length} elements, ${innerWidth} × ${innerHeight}`;
  return `Open for ${open} s, ${size}\n${responsiveness}`;
}
