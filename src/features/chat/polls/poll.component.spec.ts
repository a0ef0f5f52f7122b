import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { PresenceService } from '#features/people/contract/presence';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ChatService } from '../contract/chat';
import { EntryActions } from '../entries/entry-actions';
import { PollComponent } from './poll.component';

function setUp() {
  const updateVotes = vi.fn(async () => {});
  const texts = {
    getTranslation: (key: string) => key,
    getUsedLocale: () => 'en',
    onLanguageChange: new DataEventDispatcher('en'),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ChatService, useValue: { updateVotes } },
      { provide: LoginService, useValue: { user: new DataEventDispatcher({}) } },
      { provide: NotificationService, useValue: {} },
      { provide: PresenceService, useValue: { getPersonPresenceCached: () => undefined } },
      { provide: TranslateService, useValue: texts },
      { provide: EntryActions, useValue: { ownJid: 'lena@linnet.test', begunVotes: signal(new Map()) } },
    ],
  });
  const show = async (vote: object) => {
    const poll = TestBed.createComponent(PollComponent);
    poll.componentRef.setInput('message', { text: 'When?', stableId: 'm1', groupChat: true });
    poll.componentRef.setInput('vote', vote);
    await poll.whenStable();
    return poll;
  };
  return { updateVotes, show };
}

const votes = (...voterJids: string[]) => ({
  options: [{ text: 'Monday' }, { text: 'Friday', voterJids }],
});
const press = (name: string) => screen.getByRole('button', { name }).click();

it('keeps a choice that was begun while others vote and the poll scrolls away', async () => {
  const { updateVotes, show } = setUp();
  const poll = await show(votes());
  screen.getByRole('radio', { name: 'Monday' }).click();
  poll.componentRef.setInput('vote', votes('anna@linnet.test'));
  await poll.whenStable();
  poll.destroy();
  await show(votes('anna@linnet.test'));
  press('poll.vote.submit');

  expect(updateVotes).toHaveBeenCalledWith('m1', true, [0], []);
});

it('shows what the others have chosen to whoever has not voted, and keeps what they have begun', async () => {
  const { updateVotes, show } = setUp();
  const poll = await show(votes('anna@linnet.test'));
  screen.getByRole('radio', { name: 'Monday' }).click();
  press('poll.vote.result');
  await poll.whenStable();
  expect(poll.nativeElement.textContent).toMatch(/Monday\s*0\s*Friday\s*1/);
  expect(screen.queryByRole('button', { name: 'poll.vote.remove' })).toBeNull();

  press('poll.vote.submit');
  await poll.whenStable();
  press('poll.vote.submit');
  expect(updateVotes).toHaveBeenCalledWith('m1', true, [0], []);
});

it('shows the result to whoever has looked at it, but then voted in another window', async () => {
  const { show } = setUp();
  const poll = await show(votes('anna@linnet.test'));
  for (const name of ['poll.vote.result', 'poll.vote.submit']) {
    press(name);
    await poll.whenStable();
  }
  poll.componentRef.setInput('vote', votes('anna@linnet.test', 'lena@linnet.test'));
  await poll.whenStable();
  expect(poll.nativeElement.textContent).toMatch(/Monday\s*0\s*Friday\s*2/);
});
