import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ChatService } from '../contract/chat';
import { EntryActions } from '../entries/entry-actions';
import { PollComponent } from './poll.component';

it('keeps a choice that was begun while others vote and the poll scrolls away', async () => {
  const updateVotes = vi.fn(async () => {});
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('en') };
  TestBed.configureTestingModule({
    providers: [
      { provide: ChatService, useValue: { updateVotes } },
      { provide: NotificationService, useValue: {} },
      { provide: TranslateService, useValue: texts },
      { provide: EntryActions, useValue: { ownJid: 'lena@linnet.test', begunVotes: signal(new Map()) } },
    ],
  });
  const votes = (...voterJids: string[]) => ({
    options: [{ text: 'Monday' }, { text: 'Friday', voterJids }],
  });
  const show = async (vote: object) => {
    const poll = TestBed.createComponent(PollComponent);
    poll.componentRef.setInput('message', { text: 'When?', stableId: 'm1', groupChat: true });
    poll.componentRef.setInput('vote', vote);
    await poll.whenStable();
    return poll;
  };

  const poll = await show(votes());
  poll.nativeElement.querySelector('input').click();
  poll.componentRef.setInput('vote', votes('anna@linnet.test'));
  await poll.whenStable();
  poll.destroy();
  const again = await show(votes('anna@linnet.test'));
  again.nativeElement.querySelector('button').click();

  expect(updateVotes).toHaveBeenCalledWith('m1', true, [0], []);
});
