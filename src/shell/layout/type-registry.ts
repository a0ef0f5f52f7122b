import { Injectable, signal, untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { AppType } from '#ui/frame/contract/app-type';
import { type EntityApps, TypeRegistryService } from '#ui/frame/contract/type-registry';

const log = getLogger('TypeRegistryService');

@Injectable()
export class WindowTypeRegistry extends TypeRegistryService {
  private readonly appTypes = new Map<string, AppType>();
  private readonly entities = new Map<string, EntityApps>();
  /** Lets views that offer apps hear of later ones. */
  private readonly count = signal(0);

  addAppType(...types: readonly AppType[]): void {
    for (const type of types) {
      const known = this.appTypes.get(type.name);
      // Two apps under one name would restore each other's settings.
      if (known && known !== type) log.e(`App type '${type.name}' is registered twice`)();
      else this.appTypes.set(type.name, type);
    }
    untracked(() => this.count.set(this.appTypes.size));
  }

  getAppType(name: string): AppType | undefined {
    this.count();
    return this.appTypes.get(name);
  }

  addEntity(name: string, apps: EntityApps): void {
    this.entities.set(name, apps);
  }

  getEntity(name: string): EntityApps | undefined {
    return this.entities.get(name);
  }
}
