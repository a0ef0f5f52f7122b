/*
 * Stands in for Electron's WebContents by driving a Chromium page through its debugging protocol.
 * The object exists before its page: attach brings the page, followPage then turns protocol events
 * into Electron's events and into the fields that the getters read, and gone ends it. Calls that
 * need the page go through pageSession, which throws before attach and after the end. Messages run
 * through a PageLink, outwards as evaluated script and inwards through a binding. The flag leaving
 * joins the parts: it is set before a navigation or close that starts here, and read when the page
 * asks to stay.
 */
import { EventEmitter, once } from 'node:events';
import type { WebContents as ElectronWebContents, HandlerDetails, WebPreferences } from 'electron';
import type { Page } from './chromium';
import { PageDebugger } from './debugger';
import { nativeTheme } from './native-theme';
import { guardNavigation } from './navigation';
import type { KeyInput } from './page/protocol';
import { PageLink } from './page-link';
import { binding, inbox, pageScript } from './page-script';
import { isPrevented } from './preventable';
import { fromBrowser, toBrowser } from './protocol';
import { runtime } from './runtime';
import { session } from './session';
import { unavailable } from './unavailable';

/**
 * The part of Electron's class that is kept here. The compiler holds our signatures to it, so a
 * member with another shape fails to build.
 */
type Surface = Pick<
  ElectronWebContents,
  | 'id'
  | 'getURL'
  | 'getTitle'
  | 'isDestroyed'
  | 'isCrashed'
  | 'isLoading'
  | 'loadURL'
  | 'reload'
  | 'stop'
  | 'send'
  | 'executeJavaScript'
  | 'setWindowOpenHandler'
  | 'setZoomFactor'
  | 'forcefullyCrashRenderer'
  | 'takeHeapSnapshot'
  | 'openDevTools'
  | 'getOSProcessId'
>;

type OpenHandler = Parameters<ElectronWebContents['setWindowOpenHandler']>[0];

/** So long a page may take to close. */
const patienceMsecs = 1000;

/**
 * Filled by the constructor and emptied by gone, so fromId finds nothing for a page that has
 * ended.
 */
const all = new Map<number, WebContents>();
/**
 * The first id is 1, and none is used twice.
 */
let lastId = 0;

/** The page of a window. */
export class WebContents extends EventEmitter implements Surface {
  /** Set by the application, which tells the host. */
  static created: (page: WebContents) => void = () => {};

  readonly id = ++lastId;
  readonly debugger: PageDebugger;
  title = '';
  private page: Page | undefined;
  private url = '';
  private loading = false;
  private crashed = false;
  private destroyed = false;
  /** The host itself loads something, or closes the page: nobody is asked. */
  private leaving = false;
  private zoomFactor = 1;
  private openHandler: OpenHandler = () => ({ action: 'allow' });
  /**
   * The batch goes into the script as a JSON literal. The sender's address is read anew at each
   * call, so it follows navigation.
   */
  private readonly link = new PageLink(
    (batch) => this.run(`${inbox}(${JSON.stringify(batch)})`),
    () => ({ sender: this, senderFrame: { url: this.url } }),
    (params) => this.emit('context-menu', {}, params),
    (factor) => this.setZoomFactor(factor),
  );

  constructor(
    private readonly preferences: WebPreferences,
    private readonly onCloseRequest: () => void,
  ) {
    super();
    // A function, not the session itself: no page is attached yet, and the getter would throw
    // here.
    this.debugger = new PageDebugger(() => this.pageSession);
    all.set(this.id, this);
    // Comes after the entry in the map, so a listener can already use fromId. There is no page
    // yet, so whatever needs pageSession still fails.
    WebContents.created(this);
  }

  static fromId(id: number): WebContents | undefined {
    return all.get(id);
  }

  /** Takes over a new page, which is still held at its first line. */
  attach(page: Page): void {
    this.page = page;
    // Listens before anything is enabled below, so that no early event is lost. It needs the page
    // set just above.
    this.followPage();
    this.once('destroyed', nativeTheme.follow(page.session));
    guardNavigation(page, this, () => this.leaving);
    // A falsy source leaves out both the binding and the script. Otherwise both are sent before
    // the page is told to run, else its first document would start without them.
    const source = pageScript(this.id, this.preferences);
    const send = page.session.send;
    // None of these is answered before the page goes on.
    const prepared = [
      send('Page.enable'),
      send('Inspector.enable'),
      send('Runtime.enable'),
      send('Page.setBypassCSP', { enabled: true }),
      source && send('Runtime.addBinding', { name: binding }),
      source && send('Page.addScriptToEvaluateOnNewDocument', { source }),
      send('Runtime.runIfWaitingForDebugger'),
    ];
    Promise.all(prepared).catch(() => {}); // closed at once
  }

  /** The browser has closed the page. */
  gone(): void {
    // A second call does nothing, so 'destroyed' is told once. The fields and the map change
    // before the event, and listeners already see the page as ended.
    if (this.destroyed) return;
    this.destroyed = true;
    all.delete(this.id);
    this.link.end();
    this.emit('destroyed');
  }

  isPage(page: Page): boolean {
    return this.page === page;
  }

  /** The page runs what it does at its end; one that hangs or has crashed is not waited for. */
  async close(): Promise<void> {
    if (this.destroyed) return;
    // Starts before the page is asked anything, since a page that hangs may never answer leave.
    // After 1000 ms the browser closes it without its consent.
    const impatient = setTimeout(() => this.closeAtOnce(), patienceMsecs);
    this.once('destroyed', () => clearTimeout(impatient));
    await this.leave();
    // The page may have ended while leave waited, and then pageSession would throw.
    if (!this.destroyed) this.pageSession.send('Page.close').catch(() => {}); // gone by itself
  }

  closeAtOnce(): void {
    if (this.page && !this.destroyed) runtime().chromium.close(this.page);
  }

  /** Whether the host holds this key press back from the page. */
  offerKey(input: KeyInput): boolean {
    return isPrevented(this, 'before-input-event', {}, input);
  }

  async loadURL(url: string): Promise<void> {
    const ended = new AbortController();
    // Listens before the navigation begins, so that a quick end isn't missed.
    const outcome = this.nextOutcome(ended.signal);
    await session.defaultSession.preparePermissions(this, url);
    await this.leave();
    // Not awaited, as the outcome decides. An error text in the answer becomes 'did-fail-load',
    // which the outcome hears. The last step clears leaving also when the navigation fails and no
    // new document does it.
    this.pageSession
      .send('Page.navigate', { url: toBrowser(url) })
      .then(({ errorText }) => errorText && this.failed(errorText, url))
      .catch(() => {}) // the page is gone, which the outcome tells
      .finally(() => {
        this.leaving = false;
      });
    // Ending the signal takes away the listeners that lost the race; without it each load would
    // leave some behind.
    const failure = await outcome.finally(() => ended.abort());
    if (failure) throw new Error(`${failure} loading '${url}'`);
  }

  /** Nothing when the page has loaded, else what went wrong. */
  private nextOutcome(signal: AbortSignal): Promise<string | undefined> {
    // The first event wins. A failure with code -2 and description ERR_FAILED gives 'ERR_FAILED
    // (-2)'.
    return Promise.race([
      once(this, 'did-finish-load', { signal }).then(() => undefined),
      once(this, 'did-fail-load', { signal }).then(([, code, description]) => `${description} (${code})`),
      once(this, 'destroyed', { signal }).then(() => 'ERR_ABORTED (-3)'),
    ]);
  }

  reload(): void {
    // Returns at once and reports no failure. The flag leaving stays set until the new document
    // arrives in followPage.
    this.leave()
      .then(() => this.pageSession.send('Page.reload'))
      .catch(() => {}); // closed meanwhile
  }

  stop(): void {
    this.pageSession.send('Page.stopLoading').catch(() => {});
  }

  send(channel: string, ...args: unknown[]): void {
    this.link.send(channel, ...args);
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    // A promise is awaited in the page, and the result comes back as a plain value, not as a
    // handle to an object there.
    const { result, exceptionDetails } = await this.pageSession.send('Runtime.evaluate', {
      expression: code,
      userGesture,
      awaitPromise: true,
      returnByValue: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  setWindowOpenHandler(handler: OpenHandler): void {
    this.openHandler = handler;
  }

  setZoomFactor(factor: number): void {
    if (factor === this.zoomFactor) return;
    // Kept even if fitting fails, for instance before a page is attached.
    this.zoomFactor = factor;
    this.fitZoom().catch(() => {}); // closed meanwhile
  }

  /** The browser's own zoom can't be reached, so the page is told of a smaller window, and drawn larger. */
  private async fitZoom(): Promise<void> {
    // Called without its session here and in attach, so send must not depend on this.
    const { send } = this.pageSession;
    const { zoomFactor: scale } = this;
    if (scale === 1) {
      await send('Emulation.clearDeviceMetricsOverride');
      return;
    }
    // With a window of 1200 by 800 and a factor of 1.5, the page is told 800 by 533 and drawn 1.5
    // times as large.
    const [width, height] = (await this.executeJavaScript('[outerWidth, outerHeight]')) as [number, number];
    await send('Emulation.setDeviceMetricsOverride', {
      width: Math.round(width / scale),
      height: Math.round(height / scale),
      deviceScaleFactor: 0,
      scale,
      mobile: false,
      dontSetVisibleSize: true,
    });
  }

  resized(): void {
    // Without zoom there is no override that depends on the window's size.
    if (this.zoomFactor !== 1) this.fitZoom().catch(() => {}); // closed meanwhile
  }

  forcefullyCrashRenderer(): void {
    this.pageSession.send('Page.crash').catch(({ message }) => {
      // A page on its way elsewhere is spared, so it gets there first.
      if (message.includes('pending navigations')) setTimeout(() => this.forcefullyCrashRenderer(), 50);
    });
  }

  takeHeapSnapshot(file: string): Promise<void> {
    return this.debugger.writeHeapSnapshot(file);
  }

  openDevTools(): void {
    unavailable('developer tools');
  }

  getOSProcessId(): number {
    unavailable('process ids of pages');
    return 0;
  }

  getURL = () => this.url;
  getTitle = () => this.title;
  isDestroyed = () => this.destroyed;
  isCrashed = () => this.crashed;
  isLoading = () => this.loading;

  private get pageSession() {
    // In an async method this becomes a rejection; in others, such as stop, the caller gets it
    // directly.
    if (!this.page || this.destroyed) throw new Error('Object has been destroyed');
    return this.page.session;
  }

  private async run(expression: string): Promise<void> {
    // Unlike pageSession this doesn't throw without a page: the script is then dropped.
    await this.page?.session.send('Runtime.evaluate', { expression, silent: true }).catch(() => {}); // gone
  }

  /** From now on the page goes without another question. */
  private async leave(): Promise<void> {
    // Set before the wait, so that a question which the page asks meanwhile is already answered
    // with yes.
    this.leaving = true;
    // A crashed page answers nothing.
    if (!this.crashed) await this.link.letGo();
  }

  private followPage(): void {
    const session = this.pageSession;
    session.on('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === binding) this.link.receive(payload);
    });
    session.on('Page.frameStartedLoading', () => {
      this.loading = true;
    });
    session.on('Page.frameNavigated', ({ frame }) => {
      // Frames inside the page don't change its address. The fragment comes apart from the address
      // and is put back on.
      if (frame.parentId) return;
      this.url = fromBrowser(frame.url + (frame.urlFragment ?? ''));
      this.crashed = false;
      this.leaving = false;
      this.emit('did-navigate', {}, this.url);
    });
    session.on('Page.navigatedWithinDocument', ({ url }) => {
      this.url = fromBrowser(url);
      this.emit('did-navigate-in-page', {}, this.url, true);
    });
    session.on('Page.domContentEventFired', () => this.emit('dom-ready', {}));
    session.on('Page.loadEventFired', () => {
      // The browser forwards a page's wish to stay only once somebody has used the page.
      const used = session.send('Runtime.evaluate', { expression: '0', userGesture: true });
      // Waits for the answer above, so the page counts as used by the time the host hears that it
      // has loaded.
      const loaded = () => {
        this.loading = false;
        this.emit('did-finish-load', {});
      };
      used.then(loaded).catch(() => {}); // closed meanwhile
    });
    session.on('Inspector.targetCrashed', () => {
      // Stays set until a main frame navigates again; until then leave doesn't wait for the page.
      this.crashed = true;
      this.link.end();
      this.emit('render-process-gone', {}, { reason: 'crashed', exitCode: 5 });
    });
    session.on('Page.windowOpen', ({ url, windowName }) => this.offerNewWindow(fromBrowser(url), windowName));
    session.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type !== 'beforeunload') return;
      // Kept from before the answer, as the field may change meanwhile. If the host isn't leaving,
      // the page stays for now and onCloseRequest passes the matter on.
      const { leaving } = this;
      const answered = session.send('Page.handleJavaScriptDialog', { accept: leaving });
      answered.then(() => leaving || this.onCloseRequest()).catch(() => {}); // closed meanwhile
    });
  }

  private offerNewWindow(url: string, frameName: string): void {
    const details = { url, frameName, disposition: 'new-window' } as HandlerDetails;
    // The handler only decides; a refusal is handed to the browser side, which turns away the next
    // page that this one opens.
    const isDenied = this.openHandler(details).action === 'deny';
    if (isDenied && this.page) runtime().chromium.refuseNextPage(this.page);
  }

  private failed(errorText: string, url: string): void {
    const description = errorText.replace('net::', '');
    // 'net::ERR_ABORTED' gives -3, and any other text, such as 'net::ERR_NAME_NOT_RESOLVED', gives
    // -2. The description keeps the exact reason.
    const code = description === 'ERR_ABORTED' ? -3 : -2;
    this.emit('did-fail-load', {}, code, description, url, true);
  }
}
