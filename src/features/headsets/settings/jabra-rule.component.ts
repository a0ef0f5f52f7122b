import { Component, computed, inject, signal } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { jabraRuleCommand } from '#host/contract/device-rules';
import { OsIntegrationService } from '#host/contract/os-integration';
import { TranslatePipe } from '#ui/widgets/translate';

type JabraUdevRun = 'None' | 'Running' | 'NoSudo' | 'Success' | 'Error';

const log = getLogger('DeviceRules');

/** Linux keeps the buttons of some headsets to itself until a rule is installed; only then is this to be seen. */
@Component({
  selector: 'jabra-rule',
  imports: [TranslatePipe],
  template: `
    @if (isShown()) {
      <div class="setting">
        <div class="stack" role="status">
          <span>{{ 'settings.jabraRule.' + run() | translate: error() }}</span>
          @if (run() !== 'Running' && run() !== 'Success') {
            <pre>{{ command }}</pre>
          }
          @if (run() === 'None' || run() === 'Error') {
            <button class="btn" type="button" (click)="install()">{{ 'settings.jabraRule.install' | translate }}</button>
          }
        </div>
      </div>
    }
  `,
  styles: `
    pre { margin: 0; white-space: pre-wrap; overflow-wrap: anywhere; user-select: text; }
    .btn { justify-self: start; align-self: start; }
  `,
})
export class JabraRuleComponent {
  private readonly host = inject(OsIntegrationService, { optional: true });
  protected readonly command = jabraRuleCommand;
  private readonly isInstalled = signal<boolean | undefined>(undefined);
  protected readonly run = signal<JabraUdevRun>('None');
  protected readonly error = signal('');
  protected readonly isShown = computed(() => this.isInstalled() === false || this.run() !== 'None');

  constructor() {
    if (this.host && PlatformInfo.isLinux())
      this.host.checkJabraUdev().then(
        (installed) => this.isInstalled.set(installed),
        (error) => log.reason('Looking for the device rule', error)(),
      );
  }

  protected async install(): Promise<void> {
    this.run.set('Running');
    try {
      this.run.set((await this.host?.enableJabraUdev()) ? 'Success' : 'NoSudo');
    } catch (error) {
      log.reason('Installing the device rule', error)();
      this.error.set(error instanceof Error ? error.message : String(error));
      this.run.set('Error');
    }
  }
}
