export { NotificationItemComponent } from '../area/notification-item.component';
