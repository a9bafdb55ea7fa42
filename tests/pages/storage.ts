// Many test files run one after the other in the same browser profile. A player whom an earlier file has signed in would
// see the tutorial's dialogs in the next one.
localStorage.clear();
sessionStorage.clear();

export {};
