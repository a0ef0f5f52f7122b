import {
  type ApplicationRef,
  ErrorHandler,
  Injectable,
  Injector,
  inject,
  type Provider,
  provideZonelessChangeDetection,
  signal,
} from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { sessionTexts } from '#assets/i18n/texts';
import { IpcWrapper } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { type LoadedTranslateService, TranslateService } from '#foundation/contract/texts';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { onPageEnd } from '#foundation/page-end';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { hasStoredLogin } from '#foundation/storage/stored-login';
import { NotificationService } from '#ui/frame/contract/notifications';
import { OverlayState } from '../overlay/overlay-state';
import { developerPage } from '../root/developer-page';
import { rememberLostLogin, tellOfLostLogin, wasLoginLost } from './lost-login';
import { startTable } from './start-services';

/** A window that takes longer shows what it has. */
const openingMsecs = 1000;

const retryMsecs = 1000;

/** Nobody waits longer for a logout or a quit, however bad the line is. */
const goodbyeMsecs = 2000;

const log = getLogger('Session');
const loadServices = () => import('./session-services');

/**
 * What people work with behind the login: an application of its own beside that of the first page, so that it loads
 * when it is needed, and all its services end with the login. Whatever ends a login, `end` and `leave` say in which order.
 */
@Injectable({ providedIn: 'root' })
export class Session {
  readonly state = signal<'notLoaded' | 'ready' | 'failed'>('notLoaded');
  /** The element that shows it; there is none in windows without a picture. */
  readonly view = signal<HTMLElement | undefined>(undefined);

  private readonly window = WindowHelper.windowType as AppWindow;
  private readonly injector = inject(Injector);
  private running?: Promise<ApplicationRef | undefined>;
  /** A page of the browser that somebody has worked in. */
  private isUsed = false;
  private readonly notifications = inject(NotificationService);

  constructor() {
    // It would lie over the page.
    if (developerPage) return;
    this.loadAhead();
    const login = inject(LoginService);
    login.onLoggedInChanged.on((status) => {
      if (status === 'Authenticated' || status === 'Anonymous') this.start();
    });
    // Before anybody clears what the user may not leave behind.
    login.onBeforeLogout.on(() => onPageEnd.trigger());
    login.onLogout.on(({ lost }) => {
      if (lost && this.window === 'Browser') rememberLostLogin();
      this.leave();
      // All windows of the desktop application show it, the one for the login included.
      if (lost && this.window === 'Api') void tellOfLostLogin(this.notifications, login);
    });
    if (this.window !== 'Browser') return;
    inject(ApiClientService).onLogoutDone.on(() => location.reload());
    if (wasLoginLost()) void tellOfLostLogin(this.notifications, login);
  }

  /**
   * A logout, or the end of the program: all windows hang up while the server still listens, and only then it, or the
   * host, is told. Each window hears of that and leaves.
   */
  async end(hangUp: () => Promise<unknown>, tell: () => void): Promise<void> {
    await PromiseHelper.timeoutPromise(hangUp(), goodbyeMsecs).catch((error) =>
      log.reason('Hang up before the end', error)(),
    );
    tell();
  }

  /** What each window does when a login has ended, also one that the server has ended by itself. */
  private leave(): void {
    const { running } = this;
    if (!running) return;
    this.running = undefined;
    this.state.set('notLoaded');
    // Camera, microphone and recordings are closed with their services, and all that the window shows goes.
    this.view()?.remove();
    this.view.set(undefined);
    void running.then((application) => application?.destroy());
    // A browser's page comes from the server, which has to hear of the logout first; that of the Api window holds the
    // connection for all others. These two also have the notifications.
    this.isUsed = this.window === 'Browser';
    if (this.isUsed || this.window === 'Api') this.notifications.forgetUser();
    else location.reload();
  }

  /** While the server still checks who is there, or while the user types a password. */
  private loadAhead(): void {
    if (this.window === 'Login') return;
    const load = () => {
      // Whoever needs them in earnest learns of a failure.
      this.loadParts().catch(() => {});
    };
    if (hasStoredLogin()) load();
    else addEventListener('input', load, { once: true });
  }

  private start(): void {
    // It may have slept through the logout, and wakes when the next user has logged in elsewhere.
    if (this.isUsed) location.reload();
    else if (this.window !== 'Login') this.running ??= this.load().catch((error) => this.fail(error));
  }

  private loadParts() {
    const texts = this.injector.get(TranslateService) as LoadedTranslateService;
    return Promise.all([loadServices(), texts.addTexts(sessionTexts)]);
  }

  private async load(): Promise<ApplicationRef> {
    const [[{ sessionServices, WindowComponent }]] = await Promise.all([
      // The line may have been broken for a moment only.
      this.loadParts().catch(() => PromiseHelper.delay(retryMsecs).then(() => this.loadParts())),
      MobileNativeHelper.mobileNative ? useTelephonyOfPhone() : undefined,
    ]);
    const application = await createApplication({
      providers: [provideZonelessChangeDetection(), this.startServices(), sessionServices(this.window)],
    });
    if (this.window !== 'Api') {
      const element = document.createElement('app-window');
      document.body.append(element);
      const { instance } = application.bootstrap(WindowComponent, element);
      this.view.set(element);
      // Its parts come one after the other, and nobody is to see them move.
      await PromiseHelper.timeoutPromise(instance.opened, openingMsecs).catch(() => {});
    }
    this.state.set('ready');
    return application;
  }

  private fail(error: unknown): undefined {
    log.reason('The application could not be loaded', error)();
    this.state.set('failed');
  }

  /** Those of the first page go on. */
  private startServices(): Provider[] {
    return [ErrorHandler, IpcWrapper, OverlayState, Session, ...startTable.map(({ key }) => key)]
      .map((key) => ({ provide: key, useValue: this.injector.get<object | null>(key as never, null) }))
      .filter(({ useValue }) => useValue);
  }
}

/** Before anything is made that phones; without it, the rest still works. */
async function useTelephonyOfPhone(): Promise<void> {
  try {
    await (await import('#features/phone-shell/webrtc/use-telephony')).useTelephonyOfPhone();
  } catch (error) {
    log.reason('The telephony of the phone is missing', error)();
  }
}
