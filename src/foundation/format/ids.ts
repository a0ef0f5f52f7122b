let lastId = 0;

export const IdGenerator = {
  /** Rises strictly within a window, and is about the time in milliseconds. */
  createId(): number {
    lastId = Math.max(Date.now(), lastId + 1);
    return lastId;
  },

  /** A random one; pages from an unencrypted server of the local network lack the platform's own function. */
  createUuid(random: Partial<Pick<Crypto, 'randomUUID'>> & Pick<Crypto, 'getRandomValues'> = crypto): string {
    return random.randomUUID?.() ?? uuidWithCryptoRandomValues(random.getRandomValues(new Uint8Array(16)));
  },
};

/** Version 4: 16 random bytes, save for the bits that name the version and the variant. */
export function uuidWithCryptoRandomValues(bytes: Uint8Array): string {
  const digits = Array.from(bytes, (byte, i) => {
    if (i === 6) return (byte & 0x0f) | 0x40;
    return i === 8 ? (byte & 0x3f) | 0x80 : byte;
  });
  const text = digits.map((byte) => byte.toString(16).padStart(2, '0')).join('');
  return text.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
