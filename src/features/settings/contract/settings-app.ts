import type { Signal } from '@angular/core';
import type { AppRef } from '#ui/frame/contract/layout';
import type { ChapterId, SectionId } from './sections';

export type UnifiedSettingsSection = ChapterId | SectionId;

/** Opens the settings from anywhere; smaller windows have a main window do it. */
export abstract class UnifiedSettingsService {
  /** Without a section, they open where the user left them. */
  abstract open(section?: UnifiedSettingsSection, backTarget?: AppRef): Promise<void>;
  /** Only what the active routing profile keeps. */
  abstract openProfileOnly(section?: UnifiedSettingsSection, backTarget?: AppRef): Promise<void>;
}

/** What a section may know of the page around it. */
export abstract class SettingsPage {
  /** What the user looks for, empty as a rule. */
  abstract readonly searchTerm: Signal<string>;
  abstract readonly profileOnly: Signal<boolean>;
  /** What somebody has asked for; another object each time. */
  abstract readonly opened: Signal<{ readonly profileOnly: boolean }>;
}

export interface SettingsAppView {
  showProfileOnly(only: boolean): void;
  scrollTo(section: string): void;
}
