import { Component, computed, inject } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { openDocumentation } from '../../documentation/contract/documentation-app';
import { DocuPageId } from '../../documentation/contract/pages';
import { LayoutManager } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TranslatePipe } from '../../widgets/translate';
import { permissionSources } from './permission-sources';
import { type OsPermission, type PermissionKey, permissionsByFeature } from './permissions';

const log = getLogger('Permissions');

/** Which permission each feature still lacks, with the way to it. */
@Component({
  selector: 'permissions-configuration',
  imports: [TranslatePipe],
  template: `
    @for (one of features(); track one.feature) {
      <div class="setting">
        <div class="stack">
          <strong>{{ 'app.permissions.feature.' + one.feature | translate }}</strong>
          @for (permission of one.unmet; track permission.permissionKey) {
            <div class="line">
              <i class="icon icon-warning" aria-hidden="true"></i>
              <span class="grow">{{ 'app.permissions.permission.' + permission.permissionKey | translate }}</span>
              <button class="btn" type="button" (click)="fix(permission)">
                {{ (permission.canRerequest ? 'app.permissions.ask' : 'app.permissions.help') | translate }}
              </button>
            </div>
          } @empty {
            <span class="muted">{{ 'app.permissions.granted' | translate }}</span>
          }
        </div>
      </div>
    }
  `,
  styles: '.icon { color: var(--warning); } .stack { --gap: var(--space-1); }',
})
export class PermissionsConfigurationComponent {
  private readonly layout = inject(LayoutManager);
  private readonly sources = permissionSources();
  private readonly access = Object.entries(this.sources).map(
    ([key, { access }]) => [key as PermissionKey, dataEventToSignal(access)] as const,
  );
  protected readonly features = computed(() =>
    permissionsByFeature(Object.fromEntries(this.access.map(([key, access]) => [key, access()]))),
  );

  protected fix({ permissionKey, canRerequest }: OsPermission): void {
    const done = canRerequest
      ? this.sources[permissionKey]?.request()
      : openDocumentation(this.layout, DocuPageId.AUDIO_DEVICES);
    done?.catch((error: unknown) => log.reason(`Request permission ${permissionKey}`, error)());
  }
}
