import { getLogger } from '#foundation/contract/logging';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService, type UrlAppCreator, type UrlAppFinder } from '#ui/frame/contract/url-apps';
import { forgetParameters } from '#ui/frame/shared/address';

const log = getLogger('AppFromUrlOpenerService');

export class AppFromUrlOpenerServiceImpl extends AppFromUrlOpenerService {
  private readonly creators = new Map<string, UrlAppCreator>();
  private readonly finders = new Map<string, UrlAppFinder>();

  constructor(
    private readonly layout: LayoutManager,
    private readonly registry: TypeRegistryService,
    /** Knows the addresses of this application and of its server. */
    private readonly isOurs: (url: string) => boolean,
    /** Tells those who may not. */
    private readonly mayOpen: (appName: string) => Promise<boolean>,
  ) {
    super();
  }

  registerCustomAppCreator(appName: string, creator: UrlAppCreator, finder?: UrlAppFinder): void {
    this.creators.set(appName, creator);
    if (finder) this.finders.set(appName, finder);
  }

  async openAppFromUrl(address: string): Promise<boolean> {
    return (await this.open(queryOf(address))) !== undefined;
  }

  async focusAppFromUrl(address: string): Promise<boolean> {
    const query = queryOf(address);
    return (await this.finders.get(query.get('app') ?? '')?.(query)) ?? false;
  }

  openMyUrl(text: string): boolean {
    const url = URL.parse(text.trim());
    const query = url && queryOf(url.href);
    if (!query || !this.isOurs(url.href) || !this.leadsSomewhere(query)) return false;
    this.open(query).catch((error) => log.reason('Opening a link', error)());
    return true;
  }

  /** What the page was opened for; a reload then brings back the window as it is. */
  async openFromPage(): Promise<void> {
    const used = await this.open(new URLSearchParams(location.search));
    if (used) forgetParameters(['app', ...used]);
  }

  private leadsSomewhere(query: URLSearchParams): boolean {
    const name = query.get('app') ?? '';
    return this.creators.has(name) || !!this.registry.getAppType(name);
  }

  private async open(query: URLSearchParams): Promise<readonly string[] | undefined> {
    const name = query.get('app');
    if (!name) return undefined;
    const creator = this.creators.get(name);
    if (creator) return creator(query);
    const type = this.registry.getAppType(name);
    if (type && !(await this.mayOpen(name))) return undefined;
    if (type) return (await this.layout.openApp('Center', name, type)) && [];
    log.w(`A link leads to the unknown app ${name}`)();
    return undefined;
  }
}

const queryOf = (address: string) => new URLSearchParams(address.replace(/^[^?]*\?/, '').replace(/#.*$/, ''));
