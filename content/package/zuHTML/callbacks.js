// The named callbacks of the two page scenes. The book answers "getData" by calling the four functions below, in this
// order. It decodes nothing, and needs a "/" between a callback's name and its parameters.
let device = {}, installed = {}, released = {}, show = () => {};

function di(data) { device = data; }
function installedApps(schemes) { installed = schemes; }
function releasedGames(books) { released = books; }
function translations(table) { texts = table; show(); }

function start(title, makeSections) {
    show = () => {
        showPage({
            language: texts.WEB_LANGUAGE,
            title,
            sections: makeSections(),
            footer: [device.gameName, texts.WEB_LANGUAGE],
            onClose: () => { callBook("playClick"); callBook("closeScene"); },
        });
        whenDrawn(() => callBook("flurry/?eventName=Page&paramKey=shown&paramValue=" + title));
    };
    callBook("getData");
}
