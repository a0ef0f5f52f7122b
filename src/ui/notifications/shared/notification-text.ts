import { Pipe, type PipeTransform } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import type { NotificationText } from '../contract/notification';

/** What a line of a notification says, in the user's language. */
@Pipe({ name: 'notificationText', pure: false })
export class NotificationTextPipe implements PipeTransform {
  private readonly translate = new TranslatePipe();

  transform(text: NotificationText | undefined): string {
    return text?.msg ?? (text?.key ? this.translate.transform(text.key, text.args) : '');
  }
}
