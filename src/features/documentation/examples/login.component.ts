import { Component } from '@angular/core';
import { LoginFormComponent } from '#features/login/shared/login-form.component';
import { ExampleComponent } from './example';

/** The login, or its question for the second factor. */
@Component({
  selector: 'login-example',
  imports: [LoginFormComponent],
  template: '<login-form-sample [mfa]="isOn(\'mfa\')" [welcome]="false" />',
})
export class LoginExampleComponent extends ExampleComponent {}
