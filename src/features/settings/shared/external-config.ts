import { inject, type Signal, signal } from '@angular/core';
import type { ExternalAppConfig } from '#host/contract/external-app-config';
import { OsIntegrationService } from '#host/contract/os-integration';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** What administrators have settled for this computer; nothing in browsers. */
export function followExternalConfig(): Signal<ExternalAppConfig | undefined> {
  const host = inject(OsIntegrationService, { optional: true });
  return host ? dataEventToSignal(host.externalAppConfigParsed) : signal(undefined);
}
