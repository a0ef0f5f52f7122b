export { QuickDialListComponent } from '../quick-dial/quick-dial-list.component';
export { QuickDialStore } from '../quick-dial/quick-dial-store';
