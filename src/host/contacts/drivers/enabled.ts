import { getLogger } from '#foundation/contract/logging';

const log = getLogger('LocalAddressbookDrivers');

/** The user's command line counts first, then what administrators forbid; their consent only matters for what is off. */
export function checkLocalAddressbookDriverEnabled(
  label: string,
  enabledDefault: boolean,
  arg: boolean | undefined,
  config: boolean | undefined,
): boolean | undefined {
  const decide = (enabled: boolean | undefined, why: string) => {
    log.i(`Driver ${label} ${enabled ? 'enabled' : 'disabled'} ${why}`)();
    return enabled;
  };
  if (arg !== undefined) return decide(arg, 'via command line');
  if (config === false) return decide(false, 'via external app config');
  if (enabledDefault) return decide(true, 'by default');
  return config ? decide(true, 'via external app config') : decide(undefined, 'due to missing configuration');
}
