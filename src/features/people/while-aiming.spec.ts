import { ElementRef, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { AppRef } from '#ui/frame/contract/layout';
import { heldWhileAiming } from './while-aiming';

afterEach(() => vi.useRealTimers());

it('who aims at a conversation clicks that one, though a message comes in the same moment', () => {
  vi.useFakeTimers();
  const app = document.createElement('div');
  TestBed.configureTestingModule({
    providers: [{ provide: AppRef, useValue: { elementRef: new ElementRef(app) } }],
  });
  const latest = signal(['ruth']);
  const shown = TestBed.runInInjectionContext(() => heldWhileAiming(latest));
  const come = (name: string) => {
    latest.update((names) => [name, ...names]);
    return shown()[0];
  };
  expect(come('emil')).toBe('emil');
  app.dispatchEvent(new Event('pointermove'));
  expect(come('nele')).toBe('emil');
  app.dispatchEvent(new Event('click'));
  expect(shown()[0]).toBe('nele');
  app.dispatchEvent(new Event('pointermove'));
  expect(come('anna')).toBe('nele');
  vi.runAllTimers();
  expect(shown()[0]).toBe('anna');
});
