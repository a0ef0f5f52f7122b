import { Injectable } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import type { AppType } from '../contract/app-type';
import { type EntityApps, TypeRegistryService } from '../contract/type-registry';

const log = getLogger('TypeRegistryService');

@Injectable()
export class WindowTypeRegistry extends TypeRegistryService {
  private readonly appTypes = new Map<string, AppType>();
  private readonly entities = new Map<string, EntityApps>();

  addAppType(...types: readonly AppType[]): void {
    for (const type of types) {
      const known = this.appTypes.get(type.name);
      // Two apps under one name would restore each other's settings.
      if (known && known !== type) log.e(`App type '${type.name}' is registered twice`)();
      else this.appTypes.set(type.name, type);
    }
  }

  getAppType(name: string): AppType | undefined {
    return this.appTypes.get(name);
  }

  addEntity(name: string, apps: EntityApps): void {
    this.entities.set(name, apps);
  }

  getEntity(name: string): EntityApps | undefined {
    return this.entities.get(name);
  }
}
