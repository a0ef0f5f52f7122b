/** The server's answer to somebody who is logged in for another person. */
export const actingForOther = 'you cannot access chat if you login as someone else';
