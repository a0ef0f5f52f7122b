export { WindowTitleService } from '../root/window-title';
