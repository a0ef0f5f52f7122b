import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { LoginService } from '#api/contract/login';
import edition from '#assets/branding/edition.json';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { TourService } from '#features/tour/contract/tour';
import { EmbeddedInfo } from '#foundation/contract/client';
import { TranslateService } from '#foundation/contract/texts';
import { fold, searchable } from '#foundation/search';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { type NavigationEntry, NavigationService } from '#ui/frame/contract/navigation';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { LanguageSelectionComponent } from '#ui/frame/shared/language-selection.component';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { logoutApp } from '../apps';
import { MenuChoices } from './menu-choices';
import { inGroups, type MenuRow, menuContents } from './menu-rows';
import { ownEntries } from './own-entries';
import { menuShortcuts } from './shortcuts';

const withoutChoices = { own: [], pinned: [], mostClicked: [], closed: new Set<string>() };

/** The way to everything that has no place of its own in the window. */
@Component({
  selector: 'navigation-menu',
  imports: [
    KeyListDirective,
    KeyListItemDirective,
    AvatarComponent,
    GenericSearchComponent,
    LanguageSelectionComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  host: {
    role: 'navigation',
    '[attr.aria-label]': 'label',
    '(keydown.escape)': 'escape($event)',
  },
  templateUrl: './navigation.component.html',
  styleUrl: './navigation.component.css',
})
export class NavigationComponent implements AppHooks {
  private readonly app = inject(AppRef);
  private readonly navigation = inject(NavigationService);
  private readonly texts = inject(TranslateService);
  private readonly choices = inject(MenuChoices);
  private readonly tour = inject(TourService, { optional: true });
  private readonly surroundings = {
    layout: this.app.layoutManager,
    registry: inject(TypeRegistryService),
    links: inject(AppFromUrlOpenerService),
    rights: inject(RightsService),
  };

  protected readonly user = dataEventToSignal(inject(LoginService).user);
  protected readonly name = computed(() => this.user()?.userDisplayName ?? '');
  protected readonly small = this.app.layoutManager.smallLayout;
  protected readonly contactEmail = edition.contactEmail;
  protected readonly showLogout = !EmbeddedInfo.embedded;

  protected readonly label = this.texts.getTranslation('app.navigation');
  protected readonly filterBoxValue = signal('');
  protected readonly contents = computed(() => {
    const { pinned, mostClicked, closed } = this.choices;
    const own = ownEntries(this.surroundings, this.user());
    const arrangement = { own, pinned: pinned(), mostClicked: mostClicked(), closed: closed() };
    const wanted = fold(this.filterBoxValue().trim());
    const matches = (entry: NavigationEntry) => searchable(this.labelOf(entry)).includes(wanted);
    if (this.tour?.step() === 'general.end') return menuContents(this.tourEntry(), withoutChoices);
    const { long, rows } = menuContents(this.navigation.tree(), arrangement, wanted ? matches : undefined);
    if (!long || !wanted) return { long, rows };
    // Enter opens the first one: whoever types "Benutzer" doesn't mean "Mein Benutzer".
    const begins = ({ entry }: MenuRow) => Number(fold(this.labelOf(entry)).startsWith(wanted));
    return { long, rows: rows.toSorted((a, b) => begins(b) - begins(a)) };
  });
  protected readonly groups = computed(() => inGroups(this.contents().rows));
  protected readonly shortcuts = menuShortcuts();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly search = viewChild(GenericSearchComponent);

  /** With a long menu, typing finds more than looking. */
  focus(): void {
    const search = this.search();
    if (search && !this.small()) search.focus();
    else this.element.querySelector<HTMLElement>('.entries button')?.focus();
  }

  /** The tour ends where it can begin again, with nothing else around. */
  private tourEntry(): readonly NavigationEntry[] {
    const help = this.navigation.tree().find(({ id }) => id === 'navigation.help');
    const subEntries = help?.subEntries?.filter(({ id }) => id === 'app.tour');
    return help ? [{ ...help, subEntries }] : [];
  }

  protected isToggled({ entry }: MenuRow): boolean {
    return this.choices.closed().has(entry.id);
  }

  protected isPinned({ entry }: MenuRow): boolean {
    return this.choices.pinned().includes(entry.id);
  }

  protected onNavigationEntryClick({ entry, part }: MenuRow): void {
    if (entry.subEntries) {
      this.choices.toggleClosed(entry.id);
      return;
    }
    if (part !== 'own') this.choices.countUse(entry.id);
    this.open(entry);
  }

  protected open(entry: NavigationEntry): void {
    this.closeMe();
    void this.navigation.openEntry(entry);
  }

  protected pin({ entry }: MenuRow): void {
    this.choices.togglePin(entry.id);
  }

  protected forget({ entry }: MenuRow): void {
    this.choices.forgetUses(entry.id);
  }

  protected logOut(): void {
    this.closeMe();
    void this.app.layoutManager.openPopup(undefined, 'popup.logout', logoutApp);
  }

  protected closeMe(): void {
    this.app.close();
  }

  protected escape(event: Event): void {
    // What is open below the menu stays.
    event.preventDefault();
    if (this.filterBoxValue()) this.filterBoxValue.set('');
    else this.closeMe();
  }

  private labelOf({ translationKey }: NavigationEntry): string {
    return this.texts.getTranslation(translationKey);
  }
}
