import type { AreaType } from '#ui/frame/contract/view-port';
import type { AreaDefinition } from '../layout/areas';
import { BottomBarComponent } from './bottom-bar/bottom-bar.component';
import { PlainAreaComponent } from './plain-area';
import { TabBarAreaComponent } from './tab-bar/tab-bar-area.component';
import { TitleBarComponent } from './title-bar/title-bar.component';
import { TopBarAreaComponent } from './top-bar/top-bar-area.component';
import { WindowBarAreaComponent } from './window-bar/window-bar-area.component';

const components = {
  WindowBar: { component: WindowBarAreaComponent },
  TopBar: { component: TopBarAreaComponent },
  TabBar: { component: TabBarAreaComponent },
  LeftBar: { component: PlainAreaComponent, titleBar: TitleBarComponent },
  Center: { component: PlainAreaComponent, titleBar: TitleBarComponent },
  RightBar: { component: PlainAreaComponent, titleBar: TitleBarComponent },
  BottomBar: { component: BottomBarComponent },
  Navigation: { component: PlainAreaComponent },
  Popup: { component: PlainAreaComponent, titleBar: TitleBarComponent },
  PopupImportant: { component: PlainAreaComponent },
} satisfies { readonly [A in AreaType]?: Pick<AreaDefinition, 'component' | 'titleBar'> };

export type FrameArea = keyof typeof components;

/** What draws a part of the window: `for (const area of areas) layout.addArea(frameOf(area))`. */
export function frameOf(areaType: FrameArea): AreaDefinition {
  return { id: areaType, areaType, ...components[areaType] };
}
