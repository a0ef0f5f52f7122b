import { inject } from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { type Anchor, AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';

/** Opens what the server stores in a popup beside its name. To be asked for where services can be injected. */
export function injectEntityPopups() {
  const registry = inject(TypeRegistryService, { optional: true });
  const app = inject(AppRef, { optional: true });
  const layout = inject(LayoutManager, { optional: true });
  return {
    canOpen: (className: string) => !!registry?.getEntity(className)?.popup,
    open(className: string, ids: readonly EntityId[], anchor: Anchor): void {
      const popup = registry?.getEntity(className)?.popup?.(ids);
      const id = `${className}-${ids[0]}`;
      if (popup && app) void app.openAssociatePopup(anchor, id, popup.type, popup.settings);
      else if (popup) void layout?.openPopup(anchor, id, popup.type, popup.settings);
    },
  };
}
