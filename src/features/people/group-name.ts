import { Pipe } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { groupTexts } from './contract/groups';

/** What people read of a group of the presence list. */
@Pipe({ name: 'groupName', pure: false })
export class GroupNamePipe extends TranslatePipe {
  override transform(name: string): string {
    const key = groupTexts.get(name);
    return key ? super.transform(key) : name;
  }
}
