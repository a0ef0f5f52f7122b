import type { AppType } from '#ui/frame/contract/layout';
import type { SecondFactorKind } from './second-factors';

export interface SecondFactorSettings {
  readonly kind: SecondFactorKind;
  /** Absent for a new one. */
  readonly id?: number;
}

export const secondFactorApp: AppType<SecondFactorSettings> = {
  name: 'SecondFactor',
  load: () => import('./second-factor.component').then((file) => file.SecondFactorComponent),
  createSettings: () => ({ kind: 'Otp' }),
};
