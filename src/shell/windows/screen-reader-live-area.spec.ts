import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { ScreenReaderAnnouncerService } from '#ui/frame/contract/screen-reader-announcer';
import { englishTexts } from '#ui/widgets/testing';
import { ScreenReaderLiveAreaComponent } from './screen-reader-live-area.component';

it('changes with each announcement, as only changes are read, also with the same one again', async () => {
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const announcements = TestBed.inject(ScreenReaderAnnouncerService);
  const area: HTMLElement = TestBed.createComponent(ScreenReaderLiveAreaComponent).nativeElement;
  let before = area.textContent;
  for (let times = 0; times < 3; times++) {
    announcements.announceMessageFromKey('generic.close');
    await expect.poll(() => area.textContent).not.toBe(before);
    before = area.textContent;
    expect(before?.trim()).toBe('Close');
  }
});
