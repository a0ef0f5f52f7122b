// The page of the error report. It belongs to no application, so that it works when the application does not.

const element = (id) => document.getElementById(id);
const texts = document.body.dataset;
const reports = ['log', 'apiStats', 'uiStats', 'debugInfo'];
const buttons = [element('sendButton1'), element('sendButton2')];
let data = {};
let dots = 1;

function findData() {
  for (const source of [window.opener, window.parent]) {
    try {
      if (source?.errorReportData) return source.errorReportData;
    } catch {
      // A window of somebody else.
    }
  }
}

const hasContent = (id) => !/^(Lade|Loading)/.test(element(id).value.trim());

function load() {
  data = { ...findData() };
  for (const id of reports) {
    const text = data[id === 'log' ? 'logData' : id];
    if (typeof text === 'string' && text.trim() && !hasContent(id)) element(id).value = text;
  }
  if (!reports.every(hasContent)) {
    dots = (dots % 3) + 1;
    if (!hasContent('log')) element('log').value = texts.loading + '.'.repeat(dots);
    return;
  }
  clearInterval(timer);
  offerCalls();
  // Whoever names a call has asked the user already.
  if (data.voipCallId > 0) setTimeout(send, 500);
}

function option(textContent, value) {
  return Object.assign(document.createElement('option'), { textContent, value });
}

function offerCalls() {
  if (data.voipCalls?.length) {
    data.voipCallOptionIds = data.voipCalls.map(({ id }) => id);
    data.voipCallOptionLabels = data.voipCalls.map(({ display }) => display);
  }
  const { voipCallOptionIds: ids, voipCallOptionLabels: labels } = data;
  if (!ids?.length || ids.length !== labels?.length) return;
  const options = ids.map((id, index) => option(labels[index], id)).reverse();
  const select = element('voipCallOptionsSelect');
  select.replaceChildren(option(texts.noSelection, ''), ...options);
  select.selectedIndex = 1;
  element('voipCallOptions').hidden = false;
}

/** The call that the list shows, unless the data named one. */
function chosenCall() {
  if (data.voipCallId > 0) return data.voipCallId;
  return Number.parseInt(element('voipCallOptionsSelect').value, 10) || 0;
}

function reportText() {
  const headed = (title, count, text) => `\n\n\n${title}${' -'.repeat(count)}\n\n${text}`;
  const call = chosenCall();
  return [
    element('log').value,
    headed('API-Stats: ', 42, element('apiStats').value),
    headed('UI-Stats:', 43, element('uiStats').value),
    headed('Debug Info:', 42, element('debugInfo').value),
    call > 0 ? `\n\n\n${Array(9).fill('-----').join(' ')}\n\nVoipCallId:${call}` : '',
  ].join('');
}

async function send() {
  const body = new URLSearchParams({
    comment: data.voipCallDescription || element('comment').value,
    log: reportText(),
    lang: 'en',
    errorReportSentUrl: data.errorReportSentUrl,
    clientVersion: data.clientVersion,
  });
  element('beforeDone').hidden = true;
  element('done').hidden = false;
  try {
    const answer = await fetch(data.errorReportUrl, { method: 'POST', body, credentials: 'include' });
    if (answer.ok) {
      element('result').textContent = texts.received;
      return;
    }
    const reason = await answer.text();
    fail(`HTTP ${answer.status} ${answer.statusText}${reason && ` - ${reason}`}`);
  } catch (error) {
    fail([error?.name, error?.message].filter(Boolean).join(' '));
  }
}

function fail(reason) {
  element('result').textContent = `${texts.failed} ${reason}`;
  element('result').className = 'failed';
}

function allowSending() {
  for (const button of buttons) button.disabled = !element('comment').value.trim();
}

element('comment').addEventListener('input', allowSending);
// Somebody may have written before this was there.
allowSending();
for (const button of buttons) button.addEventListener('click', send);
const timer = setInterval(load, 500);
