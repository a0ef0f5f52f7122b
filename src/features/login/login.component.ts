import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  untracked,
  ViewEncapsulation,
} from '@angular/core';
import { type Language, TranslateService } from '#foundation/contract/texts';
import { UsedLanguage } from '#ui/frame/contract/language';
import { sizeForFingers } from '#ui/frame/shared/density';
import { LogoComponent } from '#ui/widgets/logo';
import { mediaSignal } from '#ui/widgets/media';
import { TabDirective, TabsDirective } from '#ui/widgets/tabs';
import { TranslatePipe } from '#ui/widgets/translate';
import type { LoginNotificationItem, SelectedTab } from './login-model';
import { LoginPage } from './login-page';
import { LoginStore } from './login-store';
import { SecondFactor } from './mfa/second-factor';
import { LoginCredentialsComponent } from './views/credentials.component';
import { LoginExternalComponent } from './views/external.component';
import { LoginGuestComponent } from './views/guest.component';
import { LoginInitialPasswordComponent } from './views/initial-password.component';
import { LoginNotificationsComponent } from './views/notifications.component';
import { LoginPasswordResetComponent } from './views/password-reset.component';
import { LoginSecondFactorComponent } from './views/second-factor.component';
import { LoginWelcomeComponent } from './views/welcome.component';

/** The way into the application. */
@Component({
  selector: 'app-login',
  imports: [
    LoginCredentialsComponent,
    LoginExternalComponent,
    LoginGuestComponent,
    LoginInitialPasswordComponent,
    LoginNotificationsComponent,
    LoginPasswordResetComponent,
    LoginSecondFactorComponent,
    LoginWelcomeComponent,
    LogoComponent,
    TabDirective,
    TabsDirective,
    TranslatePipe,
  ],
  providers: [SecondFactor, { provide: LoginPage, useClass: LoginStore }],
  templateUrl: './login.component.html',
  styleUrls: ['./login-form.css', './login.component.css'],
  encapsulation: ViewEncapsulation.None,
})
export class LoginComponent {
  readonly notifications = input<readonly LoginNotificationItem[]>([]);

  protected readonly page = inject(LoginPage);
  /** A narrow window asks one thing after the other. */
  protected readonly steps = mediaSignal('(max-width: 519px)');
  protected readonly withoutSide = mediaSignal('(max-width: 50rem)');

  /** Only who came with an invitation or a reset link has several ways in; all others just log in. */
  private readonly ways = computed<readonly SelectedTab[]>(() => {
    const { guestLoginEnabled, havePasswordResetId } = this.page;
    if (!(guestLoginEnabled || havePasswordResetId)) return [];
    const asked = this.page.mfaRequired();
    const tabs: readonly (SelectedTab | false)[] = [
      guestLoginEnabled && 'Guest',
      asked ? 'Mfa' : 'Login',
      havePasswordResetId && !asked && 'PasswordReset',
      !asked && 'InitPassword',
    ];
    return tabs.filter((tab) => tab !== false);
  });
  protected readonly tabs = computed(() => (this.steps() ? [] : this.ways()));
  /** Take the place of tabs that a narrow window has no room for; the views themselves lead to the others. */
  protected readonly links = computed(() => {
    const selected = this.page.selectedTab();
    const isMissing = (way: SelectedTab) =>
      way !== selected && (selected === 'Guest' || way === 'Guest' || way === 'PasswordReset');
    return this.steps() ? this.ways().filter(isMissing) : [];
  });
  protected readonly tabKeys: Readonly<Partial<Record<SelectedTab, string>>> = {
    Guest: 'login.guest',
    Login: 'login.login',
    Mfa: 'login.login',
    PasswordReset: 'login.resetPassword',
    InitPassword: 'login.initPassword',
  };

  private readonly texts = inject(TranslateService);
  private readonly switched = inject(UsedLanguage);
  protected readonly languages: readonly Language[] = ['de', 'en'];
  protected readonly used = computed(() => this.switched() ?? this.texts.usedLanguage);

  constructor() {
    sizeForFingers();
    const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const isCode = this.page.selectedTab() === 'Mfa';
      // On a phone this opens the keyboard over half of the page, which only the code is worth.
      const isWanted = isCode || !untracked(this.steps);
      // Whoever chooses among the tabs by keyboard stays there.
      if (isWanted && !page.contains(document.activeElement)) page.querySelector('input')?.focus();
    });
  }

  protected use(language: Language): void {
    void this.texts.switchLanguage(language);
  }
}
