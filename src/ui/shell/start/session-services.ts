/*
 * Lays the ground that the other tables build on: browser storage, rights, access checks and
 * logout. Storage is created from the login, rights and access checks from the API client, and the
 * logout guard by its own factory. The settings store, for example, injects the
 * BrowserStorageService placed here.
 */
import { inject } from '@angular/core';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { BrowserStorageService } from '../../../foundation/contract/storage';
import { LogoutService, logoutDescription } from '../../../host/contract/logout';
import { AccessCheckerService } from '../contract/access-checker';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService, rightsDescription } from '../contract/rights';
import { AccessCheckerServiceImpl, RightsServiceImpl } from './access';
import { createStorageService } from './browser-storage';
import { createLogoutService } from './logout';

/** What windows need once somebody is logged in. A feature adds its services here, with their seats. */
export const sessionTable: PlacementTable = [
  place({
    key: BrowserStorageService,
    seats: sessionSeats.browserStorage,
    // The login is injected here and passed as an argument, so it has to be resolvable before any
    // storage is.
    create: () => createStorageService(inject(LoginService)),
  }),
  place({
    key: RightsService,
    seats: sessionSeats.rights,
    description: rightsDescription,
    // Neither rights nor access checks inject the other, so they can be created in either order.
    create: () => new RightsServiceImpl(inject(ApiClientService)),
  }),
  place({
    key: AccessCheckerService,
    seats: sessionSeats.accessChecker,
    create: () => new AccessCheckerServiceImpl(inject(ApiClientService)),
  }),
  place({
    key: LogoutService,
    seats: sessionSeats.logout,
    description: logoutDescription,
    create: createLogoutService,
  }),
];
