import { Pipe, type PipeTransform } from '@angular/core';

const most = 99;

/** How much waits, in a badge: `{{ unread() | count }}`. Beyond some size, nobody counts any more. */
@Pipe({ name: 'count' })
export class CountPipe implements PipeTransform {
  transform(count: number): string {
    return count > most ? `${most}+` : `${count}`;
  }
}
