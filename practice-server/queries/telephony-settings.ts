/*
 * Answers questions about a person's telephony settings, carries out the changes asked for and
 * tells subscribers what has become different. Choices are held in memory by person, while routes,
 * devices, teams and phone states come from the company's store; describe joins both into one
 * answer. States are layered: the person's holds unless a line has its own, and the line's unless
 * one of its devices differs. Changes enter through update, and choose stores what belongs to the
 * choices and wakes the subscribers. A loaded profile or a do not disturb change ends in
 * followLine, which brings the person in step with their first line.
 */
import type { Message } from '#api/codec/message';
import {
  CallForwardSettings,
  CallSettingsResponse,
  DeviceSettings,
  DialoutSettings,
  DndUpdate,
  ForwardAction,
} from '#api/messages/call-actions';
import { EntityDisplay } from '#api/messages/data-access';
import { AnsweringMachine, Device } from '#api/messages/devices';
import { Team } from '#api/messages/organisation';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { PersonRoute, Route, RouteSettings } from '#api/messages/routes';
import {
  SetAutomaticCallbackActionRequest,
  TeamInfo,
  VoipProfile,
  VoipSettingsInfoRequest,
  VoipSettingsInfoResponse,
} from '#api/messages/telephony-settings';
import {
  VoipSettingsDndUpdateRequest,
  VoipSettingsProfileLoadRequest,
  VoipSettingsProfileSaveRequest,
  VoipSettingsUpdateActiveRouteRequest,
  VoipSettingsUpdateRequest,
  VoipSettingsUpdateResponse,
  VoipSettingsUpdateReworkingRequest,
  VoipSettingsUpdateRouteRedirectRequest,
  VoipSettingsUpdateTeamDevicesRequest,
} from '#api/messages/telephony-settings-updates';
import { Settings, type User } from '#api/messages/users';
import { EqualityHelper } from '#foundation/contract/equality';
import { EventDispatcher } from '#foundation/contract/events';
import { people } from '../company/people';
import { type PhoneState, setPhoneState } from '../company/phone-states';
import { displayOf } from '../entities/displays';
import type { Server } from '../server';
import { type Exchange, type Handler, Refusal, requireLogin } from './exchange';
import { updateOwnDevice } from './own-devices';
import { ownSounds, updateOwnSound } from './own-sounds';
import type { ProfileChange } from './settings';
import { WrapUps } from './wrap-up';

/** What a person has chosen; the rest of the settings is the company's own data. */
interface Choices {
  readonly profiles: readonly VoipProfile[];
  readonly selectedProfileId: number;
  /**
   * It is 0 while the person has no route and has chosen none.
   */
  readonly activeRouteId: number;
  /** What differs on one line, or on one device of a line, by their ids. */
  readonly lines?: ReadonlyMap<string, PhoneState>;
  /** What each profile brings back, by its id; the others bring back how the day began. */
  readonly kept?: ReadonlyMap<number, ProfileContents>;
}

/** What goes with a profile: whether calls may disturb, and where they go. */
interface ProfileContents {
  readonly state: PhoneState;
  readonly lines?: Choices['lines'];
  readonly routes: readonly Route[];
}

/** Whatever is empty counts as absent. */
const isSame = (...contents: readonly (ProfileContents | undefined)[]) =>
  new Set(
    contents.map((one) =>
      JSON.stringify([one?.state, [...(one?.lines ?? [])], one?.routes], (_key, value) => value || undefined),
    ),
  ).size === 1;

/**
 * Shared by everybody without changed profiles. As choicesOf preselects id 1, a profile with that
 * id has to stay here; changes build new arrays, so one person's profiles don't leak into
 * another's.
 */
const firstProfiles = [
  VoipProfile.of({ id: 1, name: 'Büro', statusIcon: 'Available' }),
  VoipProfile.of({ id: 2, name: 'Unterwegs', statusIcon: 'Redirect' }),
  VoipProfile.of({ id: 3, name: 'Feierabend', statusIcon: 'Closed' }),
];

/** Profiles, lines and do not disturb, with every change that somebody makes to them. */
export function telephonySettings(server: Server, profileChanged: EventDispatcher<ProfileChange>): Handler {
  const { company, clock, callbacks } = server;
  const choices = new Map<number, Choices>();
  const changed = new EventDispatcher();
  // A change of a phone state alone wakes no subscriber here. Do not disturb changes and profile
  // loads reach them because those steps also call choose, which triggers the dispatcher itself.
  company.onChange.on(({ kind }) => {
    if (!kind.endsWith('PhoneStatus')) changed.trigger();
  });
  const wrapUps = new WrapUps(clock);

  const routesOf = (personId: number) =>
    company
      .all('Route')
      .filter((route) => route instanceof PersonRoute && route.personId === personId) as Route[];
  const devicesOf = (personId: number) =>
    company
      .all('Device')
      .filter((device) => device instanceof Device && device.personId === personId) as Device[];
  // A stored recording wins and is shown as a document. Without one the sound file's entity is
  // shown, and without either the machine adds nothing, since flatMap drops the empty array.
  const greetingsOf = (personId: number) =>
    devicesOf(personId).flatMap((device) => {
      if (!(device instanceof AnsweringMachine)) return [];
      const sound = company.get('SoundFile', device.messageSoundFileId);
      const file = server.files.get(device.messageId);
      if (!file) return sound ? displayOf(sound) : [];
      const { name: fullDisplay, mimeType } = file;
      return EntityDisplay.of({ type: 'Document', id: device.messageId, fullDisplay, mimeType });
    });
  // Nothing is stored for a person until their first change, so the defaults are worked out anew
  // at each call and the active route follows the first route of the moment.
  const choicesOf = (personId: number): Choices =>
    choices.get(personId) ?? {
      profiles: firstProfiles,
      selectedProfileId: 1,
      activeRouteId: routesOf(personId)[0]?.id ?? 0,
    };
  // Merges the given fields over the current choices. A field given as undefined still overwrites,
  // which is how loadProfile clears the lines. The event for a changed profile comes after the
  // choice is stored, so its listeners already find the new one: going from profile 1 to 2 reports
  // before 1, after 2. It counts as loaded unless the list of profiles was handed over too, as
  // saveProfile does.
  const choose = (personId: number, choice: Partial<Choices>) => {
    const { selectedProfileId: before } = choicesOf(personId);
    choices.set(personId, { ...choicesOf(personId), ...choice });
    changed.trigger();
    const { selectedProfileId: after = before } = choice;
    if (after !== before) profileChanged.trigger({ personId, before, after, isLoaded: !choice.profiles });
  };

  const callSettings = (personId: number): CallSettingsResponse => {
    // Settings hang on the user, not on the person, hence the search by person id; a person
    // without a user gets the defaults of a new Settings.
    const user = (company.all('User') as User[]).find((one) => one.personId === personId);
    const settings = user?.settings ?? new Settings();
    return CallSettingsResponse.of({
      callForwardSettings: CallForwardSettings.of({
        forwardBackOnIdleMsec: settings.voipForwardBackOnIdleMsec,
        forwardBackOnUnreachable: settings.voipForwardBackOnUnreachable,
        ignoreDnd: settings.voipForwardIgnoreDnd,
        ignoreRedirects: settings.voipForwardIgnoreRedirect,
        actionOnBusy: Object.values(ForwardAction)[settings.voipForwardActionOnTalkingInt] as ForwardAction,
      }),
      dialoutSettings: DialoutSettings.of({ askForDialout: true }),
    });
  };

  const describe = (personId: number): VoipSettingsInfoResponse => {
    const phone = company.get('PersonPhoneStatus', personId) as PersonPhoneStatusUpdate | undefined;
    const own = { dnd: phone?.dnd, message: phone?.message, busyWhileTalking: phone?.busyWhileTalking };
    // The kept contents are taken out here so that the spread below does not put them into the
    // answer.
    const { profiles, lines, kept: _kept, ...choice } = choicesOf(personId);
    const stateOn = (lineId: number) => ({ ...own, ...lines?.get(String(lineId)) });
    const teams = (company.all('Team') as Team[]).filter(({ personsIds }) => personsIds?.includes(personId));
    return VoipSettingsInfoResponse.of({
      personId,
      ...choice,
      profiles: [...profiles],
      editProfilesAllowed: true,
      statusModified: !isSame(contentsOf(personId), keptOf(personId)),
      ...own,
      routeSettings: routesOf(personId).map((route) =>
        RouteSettings.of({
          ...stateOn(route.id),
          routeId: route.id,
          route,
          redirectSettingAllowed: true,
          deviceSettings: devicesOf(personId)
            .filter(({ id }) => route.devicesIds?.includes(id))
            .map(({ id: deviceId }) =>
              DeviceSettings.of({
                ...stateOn(route.id),
                ...lines?.get(`${route.id},${deviceId}`),
                routeId: route.id,
                deviceId,
              }),
            ),
        }),
      ),
      devices: devicesOf(personId),
      teamInfos: teams.map((team) => bookingOf(team, devicesOf(personId))),
      referenced: [
        ...[...teams, ...routesOf(personId)].map((entity) => displayOf(entity)),
        ...greetingsOf(personId),
      ],
    });
  };

  const setState = (personId: number, state: PhoneState) => {
    setPhoneState(company, { id: personId }, state, clock.now());
  };
  wrapUps.onChange.on((personId) => setState(personId, { busyUntil: wrapUps.describe(personId).busyUntil }));

  // Takes a snapshot of what a profile would bring back, from the store and the choices as they
  // are now. State is built with the same three fields in the same order, on which the comparison
  // by JSON in isSame depends.
  const contentsOf = (personId: number): ProfileContents => {
    const { dnd, message, busyWhileTalking } = (company.get('PersonPhoneStatus', personId) ??
      {}) as Partial<PersonPhoneStatusUpdate>;
    const state = { dnd, message, busyWhileTalking };
    // A line that is as the person has nothing of its own, nor has a device that is as its line.
    const all = new Map(choicesOf(personId).lines);
    const isOwn = ([key, own]: [string, PhoneState]) => {
      const [lineId = '', deviceId] = key.split(',');
      const above = { ...state, ...(deviceId && all.get(lineId)) };
      return !EqualityHelper.equals({ ...above, ...own }, above);
    };
    const lines = new Map([...all].filter(isOwn));
    return { state, lines, routes: routesOf(personId) };
  };
  // Taken once, when the handler is created, so routes, devices and phone states must be in the
  // company by then. It also has to stand below the functions that contentsOf calls.
  const atStart = new Map(people.map(({ id }) => [id, contentsOf(id)]));
  // The selected profile's saved contents, or the person's first snapshot if it was not saved yet.
  // Somebody outside the list of people has neither, which is why loadProfile allows for
  // undefined.
  const keptOf = (personId: number) => {
    const { kept, selectedProfileId } = choicesOf(personId);
    return kept?.get(selectedProfileId) ?? atStart.get(personId);
  };
  // Routes that do not belong to the person are skipped without an error. Called without routes,
  // it just works out the redirection again.
  const redirect = (personId: number, routes: readonly Route[] = []) => {
    const own = new Set(routesOf(personId).map(({ id }) => id));
    for (const route of routes) if (own.has(route.id)) company.put('Route', route);
    // Colleagues see whether somebody's calls go elsewhere.
    const [{ nextRouteMsecs, nextDestination } = new Route()] = routesOf(personId);
    // The first route decides: a wait of 0 milliseconds sends calls on at once and counts as
    // redirected, while with 20000 it would ring first and does not. The empty number clears an
    // earlier destination.
    const redirected = nextRouteMsecs === 0;
    setState(personId, { redirected, redirectedToNumber: redirected ? nextDestination : '' });
  };
  /** Whoever has silenced their own line, or all its devices, can't be reached, and colleagues see it. */
  const followLine = (personId: number) => {
    // Reads the merged view, so a line without an entry of its own already carries the person's
    // state here.
    const { dnd, routeSettings = [] } = describe(personId);
    const [line] = routeSettings;
    const devices = line?.deviceSettings ?? [];
    // The length is checked because every() is true for an empty list, and a line without devices
    // would otherwise count as silenced.
    const isQuiet = line?.dnd || (devices.length > 0 && devices.every((device) => device.dnd));
    if (line && isQuiet !== dnd) {
      // Before the person's state changes, each line's present state is written down as its own,
      // or the lines that merely inherit would change along. If the person is silent and line one
      // is opened, line two keeps its dnd of true this way.
      const lines = new Map(choicesOf(personId).lines);
      for (const { routeId, dnd, message, busyWhileTalking } of routeSettings)
        lines.set(String(routeId), { dnd, message, busyWhileTalking });
      choose(personId, { lines });
      setState(personId, { dnd: isQuiet, message: line.message });
    }
    // What is as for the person follows them from now on.
    choose(personId, { lines: contentsOf(personId).lines });
  };
  // The order matters. The profile is selected first because keptOf looks up the selected one;
  // state, routes and lines then replace the current ones, and followLine comes last because it
  // judges the result. Each choose wakes the subscribers, so they may hear of steps in between.
  const loadProfile = (personId: number, selectedProfileId: number) => {
    choose(personId, { selectedProfileId });
    const { state = {}, lines, routes } = keptOf(personId) ?? {};
    setState(personId, state);
    redirect(personId, routes);
    choose(personId, { lines });
    followLine(personId);
  };

  // Saving a new profile also selects it. A deletion moves the selection to the first remaining
  // profile if the selected one goes, and otherwise leaves it alone.
  const saveProfile = (personId: number, request: VoipSettingsProfileSaveRequest) => {
    const { profiles: before, selectedProfileId: selected, kept } = choicesOf(personId);
    const profiles = profilesAfter(before, request);
    const isNew = request.profileSaveType === 'SaveNew';
    const isDelete = request.profileSaveType === 'Delete';
    // What held with a deleted profile goes on as a change of another.
    const isGone = isDelete && request.saveProfileId === selected;
    const selectedProfileId = isGone ? profiles[0]!.id : isNew ? profiles.at(-1)!.id : selected;
    // With profiles 1 to 3, a new one gets id 4 and the present settings are kept under 4, so it
    // starts out unmodified. A deletion keeps nothing, so the settings are compared with what the
    // remaining profile had.
    const contents = new Map(kept).set(selectedProfileId, contentsOf(personId));
    choose(personId, { profiles, selectedProfileId, ...(!isDelete && { kept: contents }) });
  };

  // Gives false, and changes nothing, if the device is not the person's, if they are not in the
  // team, or if the team forbids booking out its last device.
  const bookDevice = (personId: number, { teamId, deviceId, add }: VoipSettingsUpdateTeamDevicesRequest) => {
    const team = company.get('Team', teamId) as Team | undefined;
    const isOwn = devicesOf(personId).some(({ id }) => id === deviceId);
    if (!isOwn || !team?.personsIds?.includes(personId)) return false;
    // Taking the device out first means that adding it twice leaves it there once. Booking out 5
    // from [5, 9] leaves [9]; from [5] it leaves nothing, which preventLastBookOut refuses.
    const others = (team.devicesIds ?? []).filter((id) => id !== deviceId);
    if (!add && !others.length && team.preventLastBookOut) return false;
    company.put('Team', Team.of({ ...team, devicesIds: add ? [...others, deviceId] : others }));
    return true;
  };

  // The result becomes the success flag of the response.
  const update = (personId: number, request: VoipSettingsUpdateRequest): boolean => {
    if (request instanceof VoipSettingsDndUpdateRequest) {
      // The person's state and the lines' entries must both be in place before followLine compares
      // them.
      setState(personId, stateOf(request.globalDndUpdate));
      choose(personId, { lines: linesAfter(choicesOf(personId).lines, request) });
      followLine(personId);
    } else if (request instanceof VoipSettingsProfileLoadRequest) {
      loadProfile(personId, request.loadProfileId);
    } else if (request instanceof VoipSettingsProfileSaveRequest) {
      saveProfile(personId, request);
    } else if (request instanceof VoipSettingsUpdateActiveRouteRequest) {
      choose(personId, { activeRouteId: request.activeRouteId });
    } else if (request instanceof VoipSettingsUpdateRouteRedirectRequest) {
      redirect(personId, request.routes);
    } else if (request instanceof VoipSettingsUpdateTeamDevicesRequest) {
      return bookDevice(personId, request);
    } else if (request instanceof VoipSettingsUpdateReworkingRequest) {
      if (request.updateReworking === 'Stop') wrapUps.end(personId);
      else wrapUps.extend(personId);
    } else {
      // This name hides the dispatcher of the same name. A null or undefined result passes the
      // request on to the devices, and what they don't settle either counts as a failure; a plain
      // false ends the search.
      const changed = updateOwnSound(server, personId, request);
      return changed ?? updateOwnDevice(company, devicesOf(personId), request) ?? false;
    }
    return true;
  };

  return (content, exchange) => {
    if (content instanceof VoipSettingsUpdateRequest) {
      return VoipSettingsUpdateResponse.of({ success: update(personOf(content, exchange), content) });
    }
    if (content instanceof SetAutomaticCallbackActionRequest) {
      const personId = personOf({ personId: content.sourcePersonId }, exchange);
      return VoipSettingsUpdateResponse.of({ success: callbacks.ask(personId, content.target) });
    }
    if (!(content instanceof VoipSettingsInfoRequest)) throw new Refusal('INVALID_QUERY', 'Whose settings?');
    const personId = personOf(content, exchange);
    // Wrap-up time is answered at once and again at each of this person's changes until the
    // exchange ends, whether or not the exchange itself is a subscription.
    if (content.subscribeForBusyReworking) {
      exchange.answer(wrapUps.describe(personId));
      const isMine = (changedId: number) => changedId === personId;
      exchange.onEnd(wrapUps.onChange.on((id) => isMine(id) && exchange.answer(wrapUps.describe(personId))));
    }
    // Each part is a function, so that it can be worked out again after a change. The settings
    // themselves stand last, on which the reversal below relies.
    const parts = [
      content.subscribeForCallSettings && (() => callSettings(personId)),
      content.subscribeForAutomaticCallbackRequests && (() => callbacks.of(personId)),
      content.subscribeForNotificationSounds && (() => ownSounds(server, personId)),
      () => describe(personId),
    ].filter((part) => part !== false);
    // Remembers by part what was last sent, so that a trigger sends just the parts that differ
    // from it.
    const known = new Map(parts.map((part) => [part, part() as Message]));
    if (exchange.subscribe) {
      const stop = changed.on(() => {
        for (const part of parts) {
          const now = part();
          if (known.get(part)?.equals(now)) continue;
          // Noted before it is sent, so the next trigger compares with this state and not with the
          // first one.
          known.set(part, now);
          exchange.answer(now);
        }
      });
      exchange.onEnd(stop);
    }
    // After the reversal the settings come first and are returned as the handler's result; the
    // other parts go out before them as separate answers.
    const [settings, ...others] = [...known.values()].reverse();
    for (const other of others) exchange.answer(other);
    return settings;
  };
}

/**
 * Compares the person's own phones with the team's devices. With phones 5 and 6 and a team that
 * has 6 and 9, 6 is booked and 5 could be; 9 is somebody else's and is left out.
 */
function bookingOf({ id, devicesIds = [] }: Team, devices: readonly Device[]): TeamInfo {
  const isPhone = (device: Device) => ['SipPhone', 'BridgeDevice'].includes(device.getClassName());
  const bookableDevices = devices.filter(isPhone).map((device) => device.id);
  const bookedDevices = bookableDevices.filter((deviceId) => devicesIds.includes(deviceId));
  const bookedIn = bookedDevices.length > 0;
  return TeamInfo.of({ teamId: id, bookedIn, bookingAllowed: true, bookedDevices, bookableDevices });
}

/** 0 stands for the user; only administrators see and change the settings of others. */
function personOf({ personId }: { readonly personId: number }, { asker }: Exchange): number {
  // Asking for one's own id is as good as asking for 0. A user without a person ends up with 0,
  // too.
  const { user, role } = requireLogin(asker).account;
  const own = user.userPersonId ?? 0;
  if (personId && personId !== own && role !== 'admin')
    throw new Refusal('ACCESS_DENIED', 'These are not yours.');
  return personId || own;
}

/**
 * The result is meant to be spread over an older state: 'None' gives an empty object and changes
 * nothing, and busyWhileTalking appears just for the type that carries it. A missing message
 * becomes an empty one, which replaces the old text.
 */
function stateOf(
  { updateType, newDnd, newMessage, newBusyWhileTalking }: DndUpdate = new DndUpdate(),
): PhoneState {
  if (updateType === 'None') return {};
  const busy = updateType === 'DndBusyWhileTalking' && { busyWhileTalking: newBusyWhileTalking };
  return { dnd: newDnd, message: newMessage ?? '', ...busy };
}

function linesAfter(
  lines: Choices['lines'],
  { routeDndUpdates = [], routeDeviceDndUpdates = [] }: VoipSettingsDndUpdateRequest,
): Choices['lines'] {
  // Works on a copy, as the map passed in may also be held in a kept profile.
  const after = new Map(lines);
  const change = (key: string, update: DndUpdate | undefined) =>
    after.set(key, { ...after.get(key), ...stateOf(update) });
  for (const { routeId, dndUpdate } of routeDndUpdates) {
    // A line's devices follow it.
    for (const key of after.keys()) if (key.startsWith(`${routeId},`)) after.delete(key);
    change(String(routeId), dndUpdate);
  }
  for (const { routeId, deviceId, dndUpdate } of routeDeviceDndUpdates)
    change(`${routeId},${deviceId}`, dndUpdate);
  return after;
}

function profilesAfter(
  profiles: readonly VoipProfile[],
  request: VoipSettingsProfileSaveRequest,
): VoipProfile[] {
  const { profileSaveType, saveProfileId, saveProfileName: name, saveProfileQuickdial: quickDial } = request;
  if (profileSaveType === 'Delete') return profiles.filter(({ id }) => id !== saveProfileId);
  if (profileSaveType === 'SaveNew') {
    // The highest id plus one, or 1 for an empty list. If the highest was deleted its id comes
    // back, and saveProfile then overwrites what was kept under it.
    const id = Math.max(0, ...profiles.map((profile) => profile.id)) + 1;
    return [...profiles, VoipProfile.of({ id, name, quickDial, statusIcon: 'Available' })];
  }
  return profiles.map((one) =>
    one.id === saveProfileId ? VoipProfile.of({ ...one, name, quickDial }) : one,
  );
}
