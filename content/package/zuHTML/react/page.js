// The page of the full-screen web view. The book sends its data piece by piece, and names the view last.
const data = {app: {}};
let hasReportedScroll = false;

function merge(into, piece) {
    for (const [key, value] of Object.entries(piece)) {
        const isObject = typeof value === "object" && !Array.isArray(value);
        into[key] = isObject ? merge(into[key] || {}, value) : value;
    }
    return into;
}

// The book decodes these four escapes and no others.
function send(command, parameters = {}) {
    const escaped = value => String(value).replace(/[%?& ]/g, encodeURIComponent);
    const query = Object.entries(parameters).map(([key, value]) => key + "=" + escaped(value)).join("&");
    callBook(query ? command + "?" + query : command);
}

function report(action) {
    send("sendAnalytics", {section: data.app.currentView, action});
}

function booksShelf(app) {
    const stateOf = book => app.installedGames.includes(book) ? "INSTALLED" : book in app.storeLinks ? "IN_STORE" : "SOON";
    const open = (book, state) => send("openUrl",
        state === "INSTALLED" ? {url: book + "://", type: "game"} : {url: app.storeLinks[book], type: "store"});
    return shelf(app.moreGames?.selectedGame, stateOf, app.disableLinks ? null : open);
}

const views = {
    "for-parents": () => ({title: "WEB_PARENTS_TITLE", sections: parentsSections(number => report("question-" + number))}),
    "contact": () => ({title: "WEB_PARENTS_TITLE", sections: [contactSection()]}),
    "more-games": app => ({title: "WEB_BOOKS_TITLE", sections: [booksShelf(app)]}),
    "selected-game": app => views["more-games"](app),
};

function render() {
    const app = data.app;
    if (!app.installedGames || !views[app.currentView])
        return;
    texts = app.texts;
    hasReportedScroll = false;
    const footer = [app.currentGame, app.language, app.platform, ...(data.debug?.enabled ? ["debug"] : [])];
    showPage({...views[app.currentView](app), language: app.language, footer, onClose: () => send("close")});
    whenDrawn(() => report("shown"));
}

let pendingRender = 0;
window.device = {
    sendData(piece) {
        merge(data, piece);
        // The selected book follows the view in a message of its own.
        if (piece.app?.currentView || piece.app?.moreGames) {
            cancelAnimationFrame(pendingRender);
            pendingRender = requestAnimationFrame(render);
        }
    },
};

addEventListener("scroll", () => {
    if (hasReportedScroll || scrollY === 0)
        return;
    hasReportedScroll = true;
    whenDrawn(() => report("scrolled"));
});

send("isReady");
send("getViewId");
