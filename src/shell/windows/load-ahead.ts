import { DestroyRef, inject } from '@angular/core';
import {
  activeCallsApp,
  callCardsApp,
  callDropApp,
  runningCallApp,
} from '#features/call-screens/contract/apps';
import { dialpadApp } from '#features/calls/contract/dial-pad';
import {
  dialApp,
  roomParticipantsApp,
  searchResultsApp,
  statusPanelApp,
} from '#features/people/contract/apps';
import { dialCardApp } from '#features/people/contract/dial-card';
import { tasksApp } from '#features/timeline/contract/apps';
import { timelineApp } from '#features/timeline/contract/open';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import type { AppType } from '#ui/frame/contract/layout';
import { logoutApp, navigationApp } from '../navigation/apps';

/** Gives way to what the window itself still loads. */
const pauseMsecs = 1000;

/** The most urgent first. After an update of the server, nobody can fetch them while a call keeps the page open. */
const neededSoon: readonly Pick<AppType, 'name' | 'load'>[] = [
  callCardsApp,
  runningCallApp,
  dialpadApp,
  timelineApp,
  activeCallsApp,
  searchResultsApp,
  dialCardApp,
  roomParticipantsApp,
  tasksApp,
  dialApp,
  callDropApp,
  navigationApp,
  statusPanelApp,
  // Also without a line, nobody stays logged in on a computer that others use.
  logoutApp,
];

const log = getLogger('LoadAhead');

/** Fetches what everybody opens every day, so that a ringing call or a click never waits for the network. */
export function loadAhead(): void {
  const load = async () => {
    for (const { name, load } of neededSoon) {
      // What is missing now is fetched when somebody opens it.
      await load().catch((error) => log.reason(`Load ${name} ahead`, error, { logErrorAsWarn: true })());
    }
  };
  inject(DestroyRef).onDestroy(systemClock.after(pauseMsecs, () => void load()));
}
