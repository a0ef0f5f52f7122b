/** A page with one line of text, the smallest thing that every viewer opens as a PDF. */
export function createPdf(line: string): Uint8Array<ArrayBuffer> {
  // The format knows no other letters without a font file.
  const text = line.replaceAll('ß', 'ss').replace(/[^\x20-\x7e]|[()\\]/g, '');
  const stream = `BT /F1 20 Tf 60 760 Td (${text}) Tj ET`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${stream.length} >>\nstream\n${stream}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  let file = '%PDF-1.4\n';
  const offsets = objects.map((object, index) => {
    const offset = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${offsets.join('')}`;
  return Uint8Array.from(
    Buffer.from(`${file}${table}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF`),
  );
}

const rate = 8000;

/** Something that looks and sounds like somebody speaking behind a door, as a WAV file. */
export function createSpeech(msecs: number): Uint8Array<ArrayBuffer> {
  const length = Math.round((msecs * rate) / 1000);
  const file = Buffer.alloc(44 + length);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + length, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20); // uncompressed
  file.writeUInt16LE(1, 22); // mono
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate, 28);
  file.writeUInt16LE(1, 32);
  file.writeUInt16LE(8, 34); // bits
  file.write('data', 36);
  file.writeUInt32LE(length, 40);
  for (let i = 0; i < length; i++) {
    const second = i / rate;
    const syllable = Math.max(0, Math.sin(second * 13)) * Math.max(0, Math.sin(second * 1.7) + 0.6);
    const voice = Math.sin(second * 2 * Math.PI * (120 + 25 * Math.sin(second * 3)));
    file[44 + i] = 128 + Math.round(40 * syllable * voice);
  }
  return Uint8Array.from(file);
}
