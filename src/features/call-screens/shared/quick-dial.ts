export { QuickDialComponent } from '../quick-dial/quick-dial.component';
export { QuickDialStore } from '../quick-dial/quick-dial-store';
