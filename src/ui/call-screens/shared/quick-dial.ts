export { QuickDialListComponent } from '../quick-dial/quick-dial-list.component';
