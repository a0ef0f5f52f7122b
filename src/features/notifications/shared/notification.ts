export { NotificationComponent } from '../area/notification.component';
