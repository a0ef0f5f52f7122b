import { createCipheriv, createDecipheriv, randomBytes, scrypt } from 'node:crypto';
import { promisify } from 'node:util';

const algorithm = 'aes-256-cbc';
const vectorLength = 16;

const derive = promisify<string, string, number, Buffer>(scrypt);

/** The salt is the same everywhere: what keeps the file secret is the user's key, which comes from the server. */
export const cipherKeyOf = (storeKey: string): Promise<Buffer> => derive(storeKey, 'book', 32);

/** The vector and the encrypted text, both in hexadecimal digits. */
export function encryptText(text: string, key: Buffer): string {
  const vector = randomBytes(vectorLength);
  const cipher = createCipheriv(algorithm, key, vector);
  return `${vector.toString('hex')}_${cipher.update(text, 'utf8', 'hex')}${cipher.final('hex')}`;
}

export function decryptText(encrypted: string, key: Buffer): string {
  const [vector = '', text = ''] = encrypted.split('_');
  const decipher = createDecipheriv(algorithm, key, Buffer.from(vector, 'hex'));
  return decipher.update(text, 'hex', 'utf8') + decipher.final('utf8');
}
