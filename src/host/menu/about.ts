import { DateHelper } from '#foundation/contract/dates';
import type { BuildEnvironment } from '../contract/host-process';
import type { HostTexts } from '../texts';

/** The small print of the About dialog: what a supporter asks for first. */
export function aboutDetail(
  appName: string,
  environment: BuildEnvironment,
  { about, menu }: Pick<HostTexts, 'about' | 'menu'>,
): string {
  const revision = (text: string | undefined) => formatRevision(text, { about, menu });
  const { version, codename, ownGitRev, controlsGitRev, utilsGitRev, apiGitRev } = environment;
  const lines = [
    appName,
    `Version ${version}, Codename ${codename}`,
    about.detail,
    `Revision: ${revision(ownGitRev)}`,
    `Controls: ${revision(controlsGitRev)}`,
    `Utils: ${revision(utilsGitRev)}`,
    `Api: ${revision(apiGitRev)}`,
  ];
  return lines.map((line) => `${line}\n`).join('');
}

const formatRevision = (text: string | undefined, { about, menu }: Pick<HostTexts, 'about' | 'menu'>) =>
  DateHelper.formatRevision(text, about.unknownRev, menu.timestampFormat);
