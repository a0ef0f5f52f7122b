import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ErrorReportService } from '../contract/error-report';
import { DetectingErrorHandler } from './detected-errors';
import { ErrorReportIndicatorComponent } from './error-report-indicator.component';

it('offers a report after an error, until it was opened', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const openErrorReportPage = vi.fn(async () => {});
  const texts = {
    getTranslation: (key: string) => key,
    onLanguageChange: { value: 'de', on: () => () => {} },
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ErrorHandler, useClass: DetectingErrorHandler },
      { provide: ErrorReportService, useValue: { openErrorReportPage } },
      { provide: NotificationService, useValue: {} },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const fixture = TestBed.createComponent(ErrorReportIndicatorComponent);
  const button = () => (fixture.nativeElement as HTMLElement).querySelector('button');
  const errors = TestBed.inject(ErrorHandler);
  errors.handleError(new Error('NG0750'));
  await fixture.whenStable();
  expect(button()).toBeNull();
  errors.handleError(new Error('Broken'));
  (await vi.waitUntil(button)).click();
  expect(openErrorReportPage).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(button()).toBeNull());
});
