import type { Clock } from '#foundation/clock';

const server = 'https://graph.microsoft.com/';
/** A token is good for much longer, but whoever locks the account wants that to count soon. */
const tokenAgeMsecs = 30_000;

export interface GraphPage<Item> {
  readonly value?: readonly Item[];
  readonly '@odata.count'?: number;
  readonly '@odata.nextLink'?: string;
}

type Query = Readonly<Record<string, string | number | undefined>>;

/** Requests to Microsoft Graph in the user's name. */
export class GraphClient {
  private token: Promise<string> | undefined;
  private tokenTime = 0;

  constructor(
    private readonly getAccessToken: () => Promise<string>,
    private readonly clock: Clock,
    private readonly fetch = globalThis.fetch,
  ) {}

  /** The path begins with the version; a link to the next page is taken as it came. */
  get<Answer>(path: string, query: Query = {}, headers: Readonly<Record<string, string>> = {}) {
    const url = new URL(path, server);
    for (const [name, value] of Object.entries(query)) {
      if (value !== undefined) url.searchParams.set(name, String(value));
    }
    return this.request<Answer>(url, { headers });
  }

  post<Answer>(path: string, body: object) {
    const headers = { 'Content-Type': 'application/json' };
    return this.request<Answer>(new URL(path, server), {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    });
  }

  forgetToken(): void {
    this.token = undefined;
  }

  private async request<Answer>(
    url: URL,
    init: { method?: string; headers: Readonly<Record<string, string>>; body?: string },
  ): Promise<Answer> {
    // The token opens the whole account, so it goes nowhere else, whatever a link says.
    if (url.origin !== new URL(server).origin)
      throw new Error(`Not an address of the account: ${url.origin}`);
    const headers = { ...init.headers, Authorization: `Bearer ${await this.currentToken()}` };
    const response = await this.fetch(url, { ...init, headers });
    if (!response.ok) throw new Error(`Microsoft Graph answers with ${response.status}`);
    // What a contact doesn't have is null there.
    return JSON.parse(await response.text(), (_key, value) => value ?? undefined) as Answer;
  }

  private currentToken(): Promise<string> {
    const now = this.clock.now();
    if (!this.token || now - this.tokenTime >= tokenAgeMsecs) {
      const token = this.getAccessToken();
      this.token = token;
      this.tokenTime = now;
      token.catch(() => {
        if (this.token === token) this.token = undefined;
      });
    }
    return this.token;
  }
}
