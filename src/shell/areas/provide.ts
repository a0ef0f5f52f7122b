import type { Provider } from '@angular/core';
import { InputSelectableService, KeyboardActionService } from '#ui/frame/contract/keyboard';
import { WindowKeyboardActions } from '../keyboard/keyboard-actions';
import { TypeToSearch } from '../keyboard/type-to-search';
import { SideBarSwitches } from '../navigation/side-bars/side-bar-apps';
import { WayBack } from './back';
import { BarContents } from './bar-contents';
import { MainFrame } from './main-frame';
import { NavigationOpener } from './navigation';

/** What the frame of a window needs beside `layoutServices`. */
export const frameServices: Provider[] = [
  BarContents,
  MainFrame,
  NavigationOpener,
  SideBarSwitches,
  WayBack,
  { provide: KeyboardActionService, useClass: WindowKeyboardActions },
  { provide: InputSelectableService, useClass: TypeToSearch },
];
