/** Small helpers around the platform's own Request and Response. */

export const json = (content: unknown, init?: ResponseInit) => Response.json(content, init);

export const text = (content: string, status = 200) => new Response(content, { status });

/** The fields of a form, or of a JSON object. */
export async function readBody(request: Request): Promise<(name: string) => string | undefined> {
  const body = await request.text();
  // Compares just the beginning, since a charset may follow the type.
  if (request.headers.get('content-type')?.startsWith('application/json')) {
    const fields: unknown = JSON.parse(body);
    return (name) => {
      const value = (fields as Record<string, unknown> | null)?.[name];
      // Numbers and booleans become text, so a JSON true reads as 'true', as it would from a form.
      // A body of null has no fields and gives undefined for each name.
      return value === undefined || value === null ? undefined : String(value);
    };
  }
  const fields = new URLSearchParams(body);
  return (name) => fields.get(name) ?? undefined;
}

export function readCookie(header: string | null | undefined, name: string): string | undefined {
  // 'a=1; b=2' becomes the pairs a, 1 and b, 2. Without a header there is one empty name, which
  // matches no cookie.
  const pairs = (header ?? '').split(/;\s*/).map((pair) => pair.split('=', 2));
  return pairs.find(([key]) => key === name)?.[1];
}
