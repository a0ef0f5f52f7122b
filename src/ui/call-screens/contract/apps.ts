import type { AppType } from '../../shell/contract/layout';

export const callCardsApp: AppType = {
  name: 'CallCards',
  load: () => import('../cards/call-cards.component').then((file) => file.CallCardsComponent),
};

export const runningCallApp: AppType = {
  name: 'RunningCall',
  load: () => import('../cards/running-call.component').then((file) => file.RunningCallComponent),
};

export const dialApp: AppType = {
  name: 'Dial',
  load: () => import('../dial/dial.component').then((file) => file.DialComponent),
};
