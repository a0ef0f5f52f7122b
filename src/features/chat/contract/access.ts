import { ApiClientError } from '#api/contract/api-client-error';

/** Whoever is logged in for another person is kept out of the chat; the server says so in these words. */
export const isActingForOther = (error: unknown): boolean =>
  error instanceof ApiClientError &&
  error.firstResponse?.content === 'you cannot access chat if you login as someone else';
