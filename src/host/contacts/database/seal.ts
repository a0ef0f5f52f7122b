import { createCipheriv, createDecipheriv, randomBytes, scryptSync } from 'node:crypto';

/** Turns records into what lies on the disk, and back. */
export interface Seal {
  close(value: unknown): Uint8Array;
  open<T>(sealed: Uint8Array): T;
}

const vectorLength = 12;
const tagLength = 16;

const plain: Seal = {
  close: (value) => Buffer.from(JSON.stringify(value)),
  open: (sealed) => JSON.parse(Buffer.from(sealed).toString()),
};

/** With the user's key from the server nobody else can read the contacts; without one they are as safe as the disk. */
export function createSeal(userKey: string | undefined, salt: Uint8Array): Seal {
  if (!userKey) return plain;
  const key = scryptSync(userKey, salt, 32);
  return {
    close(value) {
      const vector = randomBytes(vectorLength);
      const cipher = createCipheriv('aes-256-gcm', key, vector);
      const text = Buffer.concat([cipher.update(JSON.stringify(value)), cipher.final()]);
      return Buffer.concat([vector, cipher.getAuthTag(), text]);
    },
    open(sealed) {
      const textStart = vectorLength + tagLength;
      const decipher = createDecipheriv('aes-256-gcm', key, sealed.subarray(0, vectorLength), {
        authTagLength: tagLength,
      });
      decipher.setAuthTag(sealed.subarray(vectorLength, textStart));
      const text = Buffer.concat([decipher.update(sealed.subarray(textStart)), decipher.final()]);
      return JSON.parse(text.toString());
    },
  };
}
