import { app } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import { openRegistry, type Registry } from './registry';

const telephony = ['tel', 'callto', 'sip'];

const log = getLogger('LinkHandlers');

export interface LinkHandlerOptions {
  /** The edition's own kind of links. */
  readonly customScheme: string;
  readonly appName: string;
  readonly displayName: string;
  /** Links must not lead to a program that only a developer has. */
  readonly installed: boolean;
  readonly system?: Pick<
    typeof app,
    'isDefaultProtocolClient' | 'setAsDefaultProtocolClient' | 'removeAsDefaultProtocolClient'
  >;
  readonly registry?: Registry;
  readonly program?: string;
}

/** Makes links in other programs start a call, or open something here. */
export class LinkHandlers {
  private readonly system;
  private readonly registry;
  private readonly program;

  constructor(private readonly options: LinkHandlerOptions) {
    this.system = options.system ?? app;
    this.registry = options.registry ?? openRegistry();
    this.program = options.program ?? process.execPath;
  }

  /** SIP links may belong to another phone. */
  readonly isTelephonyHandler = async () => this.isProtocolHandler('tel') && this.isProtocolHandler('callto');

  readonly registerAsTelephonyHandler = async () => {
    if (await this.isTelephonyHandler()) return true;
    for (const scheme of telephony) this.registerAsProtocolHandler(scheme);
    if (!this.isUrlUserChoice('tel')) this.resetUrlUserChoice('tel');
    return this.isTelephonyHandler();
  };

  readonly deregisterAsTelephonyHandler = async () => {
    if (!(await this.isTelephonyHandler())) return true;
    for (const scheme of telephony) this.deregisterAsProtocolHandler(scheme);
    if (this.isUrlUserChoice('tel')) this.resetUrlUserChoice('tel');
    return !(await this.isTelephonyHandler());
  };

  readonly registerAsCustomSchemeHandler = async () => {
    const { customScheme } = this.options;
    if (!this.isProtocolHandler(customScheme)) this.registerAsProtocolHandler(customScheme);
    return this.isProtocolHandler(customScheme);
  };

  readonly deregisterAsCustomSchemeHandler = async () => {
    const { customScheme } = this.options;
    if (this.isProtocolHandler(customScheme)) this.deregisterAsProtocolHandler(customScheme);
    return !this.isProtocolHandler(customScheme);
  };

  private isProtocolHandler(scheme: string): boolean {
    if (!this.registry) return this.system.isDefaultProtocolClient(scheme);
    return this.registry.get('HKCU', classKey(scheme), '') === this.command;
  }

  private registerAsProtocolHandler(scheme: string): void {
    if (!this.options.installed) return;
    const accepted = this.system.setAsDefaultProtocolClient(scheme);
    log.i(`Handler of ${scheme} links: ${accepted}`)();
    if (!this.registry) return;
    const { appName, displayName } = this.options;
    const capabilities = `Software\\${appName}\\Capabilities`;
    const handler = `Software\\Classes\\${appName}.${scheme}`;
    // Windows lists programs among its default apps by these.
    const entries = [
      [capabilities, 'ApplicationName', displayName],
      [capabilities, 'ApplicationDescription', displayName],
      [`${capabilities}\\URLAssociations`, scheme, `${appName}.${scheme}`],
      [`${handler}\\DefaultIcon`, '', this.program],
      [`${handler}\\shell\\open\\command`, '', this.command],
      [classKey(scheme), '', this.command],
      ['Software\\RegisteredApplications', appName, capabilities],
    ] as const;
    for (const [path, name, data] of entries) this.write(path, name, data);
  }

  private deregisterAsProtocolHandler(scheme: string): void {
    this.system.removeAsDefaultProtocolClient(scheme);
    if (this.registry) this.write(classKey(scheme), '', '');
  }

  /** What the user has chosen in Windows itself counts more than what programs register. */
  private isUrlUserChoice(scheme: string): boolean {
    const { registry, options } = this;
    return registry?.get('HKCU', choiceKey(scheme), 'ProgId') === `${options.appName}.${scheme}`;
  }

  private resetUrlUserChoice(scheme: string): void {
    if (this.registry) this.write(choiceKey(scheme), 'ProgId', '');
  }

  private write(path: string, name: string, data: string): void {
    try {
      this.registry?.set('HKCU', path, name, data);
    } catch (error) {
      log.reason('Register as handler of links', error, { logErrorAsWarn: true })();
    }
  }

  private get command(): string {
    return `"${this.program}" "%1"`;
  }
}

const classKey = (scheme: string) => `Software\\Classes\\${scheme}\\shell\\open\\command`;
const choiceKey = (scheme: string) =>
  `Software\\Microsoft\\Windows\\Shell\\Associations\\UrlAssociations\\${scheme}\\UserChoice`;
