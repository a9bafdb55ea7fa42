// Loads the game's style sheets, so that widgets look the same in tests.
const sheets = ['/gc/kp/static/css/fyn.css', '/gc/kp/static/css/family.css', '/fyn5/css/app.css'];

await Promise.all(
  sheets.map((href) => {
    const sheet = Object.assign(document.createElement('link'), { rel: 'stylesheet', href });
    document.head.append(sheet);
    return new Promise((done, fail) => {
      sheet.onload = done;
      sheet.onerror = fail;
    });
  }),
);

export {};
