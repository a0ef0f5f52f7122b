/** The number or name within the address of a phone; anything else is one already. */
export function getAccount(address: string | undefined): string | undefined {
  const [, account] = /^sips?:([^@;]*)/i.exec(address?.trim() ?? '') ?? [];
  return account ?? address;
}
