const pages = ['widgets', 'layout', 'forms', 'login', 'media'];
const wanted = new URLSearchParams(location.search).get('devpage') ?? '';

/** What developers look at without anybody being logged in: `?devpage=forms`. */
export const developerPage = pages.find((page) => page === wanted);
