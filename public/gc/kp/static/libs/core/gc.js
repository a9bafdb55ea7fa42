// Runs before all else in the page's head: keeps what the phone app says until the game's modules can hear it.
window.GC = {
  native: { ready: 0 },
  early: [],
  registerReady: (...args) => GC.early.push(() => GC.registerReady(...args)),
  registerDevice: (...args) => GC.early.push(() => GC.registerDevice(...args)),
};
