import type { AppType } from '#ui/frame/contract/layout';

// How features name their apps: the code behind them loads when they open.

export interface RoomSettings {
  readonly name: string;
  readonly draft?: string;
}

export const roomApp: AppType<RoomSettings> = {
  name: 'SampleRoom',
  load: () => import('./room-app').then((file) => file.RoomApp),
  similar: (open, wanted) => open.name === wanted.name,
};

export const roomListApp: AppType = {
  name: 'SampleRoomList',
  load: () => import('./room-list-app').then((file) => file.RoomListApp),
};

export interface CardSettings {
  readonly title?: string;
  readonly text: string;
}

export const cardApp: AppType<CardSettings> = {
  name: 'SampleCard',
  load: () => import('./card-app').then((file) => file.CardApp),
};

export const sampleApps: readonly AppType[] = [roomApp, roomListApp, cardApp];
