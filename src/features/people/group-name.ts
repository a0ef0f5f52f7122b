import { Pipe } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { othersGroup } from './contract/groups';

/** What people read of a group of the presence list; only the one for the rest has a name of the application's own. */
@Pipe({ name: 'groupName', pure: false })
export class GroupNamePipe extends TranslatePipe {
  override transform(name: string): string {
    return name === othersGroup ? super.transform('app.rooms.others') : name;
  }
}
