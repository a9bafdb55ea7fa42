// Runs before all else in the page's head: keeps what the phone app says until the game's modules take over.
window.GC = {
  native: { ready: 0 },
  registerReady: (onReady) => {
    if (onReady) GC.native.onReady = onReady;
    else GC.native.ready = 1;
  },
  registerDevice: (token, app) => {
    if (typeof token === 'function') GC.native.onToken = token;
    else Object.assign(GC.native, { token: token ?? '', app });
  },
};
