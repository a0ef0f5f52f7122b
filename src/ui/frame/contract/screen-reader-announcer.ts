import { Injectable, inject } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { TranslateService } from '#foundation/contract/texts';

/** Tells people who hear the screen what others see at a glance, without moving the keyboard. */
@Injectable({ providedIn: 'root' })
export class ScreenReaderAnnouncerService {
  private readonly texts = inject(TranslateService);
  private readonly announced = new BehaviorSubject('');

  announceMessageFromKey(key: string, ...args: readonly unknown[]): void {
    this.announceMessage(this.texts.getTranslation(key, args));
  }

  announceMessage(text: string): void {
    this.announced.next(text);
  }

  /** The latest text at once, and each later one. */
  asObservable(): Observable<string> {
    return this.announced.asObservable();
  }
}
