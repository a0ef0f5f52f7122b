import { TestBed } from '@angular/core/testing';
import { getByLabelText, getByRole, queryAllByRole, queryByLabelText } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { LoginService } from '#api/contract/login';
import { englishTexts } from '#ui/widgets/testing';
import { LoginFormComponent } from './login-form.component';

it('draws the real views, of which none does anything', async () => {
  // Any call of the real login would fail here.
  const login = { provide: LoginService, useValue: { baseUrl: 'https://phone.example/' } };
  TestBed.configureTestingModule({ providers: [englishTexts, login] });
  const form = TestBed.createComponent(LoginFormComponent);
  const page: HTMLElement = form.nativeElement;
  const show = async (inputs: Partial<Record<'mfa' | 'mobile' | 'domain', boolean>>) => {
    for (const [name, value] of Object.entries(inputs)) form.componentRef.setInput(name, value);
    await form.whenStable();
  };
  const sendLinks = () => queryAllByRole(page, 'button', { name: 'Send code again' }).length;

  await show({});
  expect(page.textContent).toContain('phone.example');
  getByRole(page, 'button', { name: 'Forgot password' }).click();
  await form.whenStable();
  getByLabelText(page, 'User name or email address');

  await show({ mfa: true });
  getByLabelText(page, 'Code');
  expect(sendLinks()).toBe(1);
  await show({ mfa: false, mobile: true, domain: true });
  getByLabelText(page, 'Server address');
  expect([sendLinks(), queryByLabelText(page, 'Password')]).toEqual([0, null]);
});
