import type { Provider } from '@angular/core';
import { NavigationService } from '../contract/navigation';
import { MenuChoices } from './menu/menu-choices';
import { NavigationServiceImpl } from './navigation-service';

/** What the menu of a main window needs beside `frameServices`. */
export const navigationServices: Provider[] = [
  { provide: NavigationService, useClass: NavigationServiceImpl },
  MenuChoices,
];
