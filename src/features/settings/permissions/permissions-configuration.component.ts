import { Component, computed, inject } from '@angular/core';
import { openDocumentation } from '#features/documentation/contract/documentation-app';
import { DocuPageId } from '#features/documentation/contract/pages';
import { getLogger } from '#foundation/contract/logging';
import { LayoutManager } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { permissionSources } from './permission-sources';
import { type OsPermission, type PermissionKey, permissionOf, permissionsByFeature } from './permissions';

const log = getLogger('Permissions');

const helpWith = (permission: PermissionKey) =>
  permission === 'notifications' ? DocuPageId.NOTIFICATIONS : DocuPageId.AUDIO_DEVICES;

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
              <button class="btn" type="button" (click)="performClickAction(permission)">
                {{ labelOf(permission) | translate }}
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
    ([key, source]) => [key as PermissionKey, source, dataEventToSignal(source.access)] as const,
  );
  private readonly uniquePermissions = computed(() =>
    this.access.flatMap(([key, source, access]) => {
      const known = access();
      return known ? permissionOf(key, known, source) : [];
    }),
  );
  protected readonly features = computed(() => permissionsByFeature(this.uniquePermissions()));

  protected labelOf({ canRerequest, canOpenSettings }: OsPermission): string {
    if (canRerequest) return 'notification.native.rerequest';
    return canOpenSettings ? 'notification.native.opensettings' : 'notification.openDocu';
  }

  protected performClickAction({ permissionKey, canRerequest, canOpenSettings }: OsPermission): void {
    const source = this.sources[permissionKey];
    let done: Promise<unknown> | undefined;
    if (canRerequest) done = source?.rerequest?.();
    else if (canOpenSettings) done = source?.openSettings?.();
    else done = openDocumentation(this.layout, helpWith(permissionKey), 'trouble');
    done?.catch((error: unknown) => log.reason(`Request permission ${permissionKey}`, error)());
  }
}
