import { inject } from '@angular/core';
import { LoginService } from '#api/contract/login';

/** Whether the user was invited, and has no account. Runs where `inject` works. */
export const isGuest = (): boolean => inject(LoginService).onLoggedInChanged.value === 'Anonymous';
