/** How the server refuses a new password: the field that its answer is about, and our words for it. */
export const passwordRefusals = {
  wrongOldPassword: { field: 'oldPassword', messageKey: 'settings.password.wrong' },
  passwordRules: { field: 'newPassword', messageKey: 'settings.password.weak' },
} as const;
