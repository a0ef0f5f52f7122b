import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, within } from '@testing-library/dom';
import { afterEach, describe, expect, it } from 'vitest';
import { appTypeOf } from '../../layout/testing';
import { navigationApp } from '../apps';
import { openNavigationWindow } from '../testing';

afterEach(() => TestBed.resetTestingModule());

async function setUp(...options: Parameters<typeof openNavigationWindow>) {
  const window = await openNavigationWindow(...options);
  const { layout, settle } = window;
  const openMenu = async () => {
    await layout.openApp('Navigation', 'navigation', navigationApp);
    await settle();
    return within(screen.getByRole('navigation'));
  };
  let menu = await openMenu();
  const click = async (name: string, index = 0) => {
    const button = menu.getAllByRole('button', { name })[index];
    if (!button) throw new Error(`There is no ${name}`);
    fireEvent.click(button);
    await settle();
  };
  const filter = async (text: string) => {
    fireEvent.input(menu.getByRole('searchbox'), { target: { value: text } });
    await settle();
  };
  const reopen = async () => {
    menu = await openMenu();
  };
  const entries = () =>
    [...document.querySelectorAll('.entries .group-head, .entries .row-main')].map((entry) =>
      entry.textContent?.trim(),
    );
  return { ...window, click, entries, filter, reopen };
}

describe('the menu', () => {
  it('finds entries by their names once there are many', async () => {
    const { entries, filter, settle } = await setUp();
    await filter('ro');
    expect(entries()).toEqual([
      'Roles',
      'Groups',
      'Conference profiles',
      'Analyse error reports',
      'Report a problem',
    ]);
    // Enter opens the first one.
    await filter('rep');
    expect(entries()).toEqual(['Report a problem', 'Analyse error reports']);
    const field = screen.getByRole('searchbox');
    fireEvent.keyDown(field, { key: 'Escape' });
    await settle();
    expect(entries()).toContain('Master data');
    fireEvent.keyDown(field, { key: 'Escape' });
    await settle();
    expect(screen.queryByRole('navigation')).toBeNull();
  });

  it('finds the own history, which stands above the rest', async () => {
    const { entries, filter, layout, registry, reopen } = await setUp();
    registry.addAppType(appTypeOf(class {}, 'Timeline'));
    layout.remove('navigation');
    await reopen();
    await filter('my hist');
    expect(entries()).toEqual(['My history']);
  });

  it('has no filter while a look is enough', async () => {
    await setUp({ rights: ['AccessBaseData', 'AccessCompanyPage'] });
    expect(screen.queryByRole('searchbox')).toBeNull();
  });

  it('brings an open app forward in place of opening it twice', async () => {
    const { click, layout, reopen } = await setUp();
    const open = () => layout.getAllAppRefs('Center').map(({ appType }) => appType.name);
    for (const name of ['Roles', 'Users', 'Roles']) {
      await click(name);
      expect(screen.queryByRole('navigation')).toBeNull();
      await reopen();
    }
    expect(open()).toEqual(['RoleApp', 'UserApp']);
    expect(layout.centerAppRef()?.appType.name).toBe('RoleApp');
  });

  it('keeps what its user has pinned, folded and often used', async () => {
    const { click, entries, reopen } = await setUp();
    const roles = screen.getByRole('button', { name: 'Roles' }).closest('.row') as HTMLElement;
    fireEvent.click(within(roles).getByRole('button', { name: 'Pin to the top' }));
    for (let times = 0; times < 3; times++) {
      await click('Users');
      await reopen();
    }
    await click('Master data');
    expect(entries().slice(0, 6)).toEqual([
      'Pinned',
      'Roles',
      'Often opened',
      'Users',
      'Master data',
      'Telephony',
    ]);
  });
});
