// The sections that the pages are built of. Texts come from the book's translations and go in as text, never as markup.
const base = new URL(".", document.currentScript.src);
const otherBooks = ["kites", "snow"];
let texts = {};

function element(tag, className, ...children) {
    const made = document.createElement(tag);
    made.className = className;
    made.append(...children);
    return made;
}

function text(tag, key, className = "") {
    return element(tag, className, texts[key] || key);
}

function picture(path, className = "") {
    return Object.assign(element("img", className), {src: new URL(path, base), alt: ""});
}

function card(picturePath, key, ...more) {
    return element("section", "card", picture(picturePath),
        element("div", "", text("h2", key + "_TITLE"), text("p", key + "_TEXT"), ...more));
}

// A question that unfolds when it is touched.
function question(number, onOpen) {
    const item = element("details", "", text("summary", "WEB_TALK_" + number), text("p", "WEB_TALK_" + number + "_HINT"));
    item.ontoggle = () => item.open && whenDrawn(() => onOpen(number));
    return item;
}

function parentsSections(onQuestion) {
    const modes = ["LISTEN_AND_PLAY", "AUTOPLAY", "READ_AND_PLAY"].map(mode =>
        element("li", "", text("b", mode + "_LABEL"), text("span", "WEB_" + mode)));
    return [
        card("../things/lantern.png", "WEB_ABOUT"),
        card("../things/star.png", "WEB_TALK", ...[1, 2, 3].map(number => question(number, onQuestion))),
        card("../things/bell.png", "WEB_MODES", element("ul", "", ...modes)),
        card("../things/moon.png", "WEB_LIMIT"),
        contactSection(),
    ];
}

function contactSection() {
    return card("../things/paper.png", "WEB_CONTACT");
}

// stateOf gives "INSTALLED", "IN_STORE" or "SOON". Without onOpen the state is only told, and leads nowhere.
function shelf(selected, stateOf, onOpen) {
    return element("div", "shelf", ...otherBooks.map(book => {
        const state = stateOf(book), key = "WEB_BOOK_" + book.toUpperCase();
        const opens = onOpen && state !== "SOON";
        const label = text(opens ? "button" : "p", "WEB_" + state, "state");
        if (opens)
            label.onclick = () => onOpen(book, state);
        return element("section", book === selected ? "book selected" : "book", picture("covers/" + book + ".svg"),
            element("div", "", text("h2", key + "_TITLE"), text("p", key + "_TEXT"), label));
    }));
}

function showPage({language, title, sections, footer, onClose}) {
    document.documentElement.lang = language.replace("_", "-");
    document.documentElement.dir = /^(ar|he|fa|ur)/.test(language) ? "rtl" : "ltr";
    const close = element("button", "close", picture("../things/cancel.png"));
    close.setAttribute("aria-label", texts.BUTTON_BACK);
    close.onclick = onClose;
    document.body.replaceChildren(close,
        element("header", "", text("p", "MAINPAGE_TITLE"), text("h1", title)),
        element("main", "", ...sections),
        element("footer", "", element("bdi", "", footer.join(" · "))));
    scrollTo(0, 0);
}
