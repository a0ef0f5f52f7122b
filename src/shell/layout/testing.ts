import { Component, type Provider, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { AppRef, AppType, GivenSettings } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { AreaType } from '#ui/frame/contract/view-port';
import { englishTexts } from '#ui/widgets/testing';
import type { AreaDefinition } from './areas';
import { LayoutManagerImpl } from './layout-manager';
import { LayoutManagerComponent } from './layout-manager.component';
import { layoutServices } from './provide';

@Component({ template: '' })
class EmptyArea {}

/** Names a component as an app that need not be loaded. */
export function appTypeOf<Settings, View>(
  component: Type<View>,
  name = component.name,
): AppType<Settings, View> {
  return { name, load: async () => component };
}

const areaTypes: readonly AreaType[] = [
  'TopBar',
  'LeftBar',
  'Center',
  'RightBar',
  'Popup',
  'PopupImportant',
  'Navigation',
];
const emptyAreas = areaTypes.map(
  (areaType): AreaDefinition => ({ id: areaType, areaType, component: EmptyArea }),
);

/** A window with a layout, as large as the test's page; `settle` waits until everything is in its place. */
export async function openTestWindow(providers: readonly Provider[] = [], areas = emptyAreas) {
  TestBed.configureTestingModule({ providers: [englishTexts, layoutServices, ...providers] });
  const window = TestBed.createComponent(LayoutManagerComponent);
  document.body.append(window.nativeElement);
  const layout = TestBed.inject(LayoutManagerImpl);
  const registry = TestBed.inject(TypeRegistryService);
  const settle = () => window.whenStable();
  await settle();
  for (const area of areas) await layout.addArea(area);

  /** Fails when the app can't be opened. */
  const open = async <S, V>(
    app: Type<V> | AppType<S, V>,
    settings?: GivenSettings<S>,
    area: AreaType = 'Center',
  ): Promise<AppRef<S, V>> => {
    const type = 'load' in app ? app : appTypeOf<S, V>(app);
    if (!registry.getAppType(type.name)) registry.addAppType(type);
    const opened = await layout.openApp(area, type.name, type, settings);
    await settle();
    if (!opened) throw new Error(`${type.name} did not open`);
    return opened;
  };
  return { layout, registry, open, settle };
}
