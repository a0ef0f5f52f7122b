import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ChatService } from '../contract/chat';
import { EntryActions } from '../entries/entry-actions';
import { PollComponent } from './poll.component';

it('keeps a choice that was begun while others vote', async () => {
  const updateVotes = vi.fn(async () => {});
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('en') };
  TestBed.configureTestingModule({
    providers: [
      { provide: ChatService, useValue: { updateVotes } },
      { provide: NotificationService, useValue: {} },
      { provide: TranslateService, useValue: texts },
      { provide: EntryActions, useValue: { ownJid: 'lena@linnet.test' } },
    ],
  });
  const poll = TestBed.createComponent(PollComponent);
  const element: HTMLElement = poll.nativeElement;
  const votes = (...voterJids: string[]) => ({
    options: [{ text: 'Monday' }, { text: 'Friday', voterJids }],
  });
  poll.componentRef.setInput('message', { text: 'When?', stableId: 'm1', groupChat: true });
  poll.componentRef.setInput('vote', votes());
  await poll.whenStable();

  element.querySelector('input')!.click();
  poll.componentRef.setInput('vote', votes('anna@linnet.test'));
  await poll.whenStable();
  element.querySelector('button')!.click();

  expect(updateVotes).toHaveBeenCalledWith('m1', true, [0], []);
});
