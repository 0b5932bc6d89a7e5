// The way from a page to the book. Each call gets a hidden frame of its own: of two assignments to location.href in a
// row, only the last would arrive.
function callBook(address) {
    const frame = document.createElement("iframe");
    frame.hidden = true;
    frame.src = "kavo://" + address;
    document.documentElement.appendChild(frame);
    setTimeout(() => frame.remove(), 60000);
}

// Runs the function once what the page now holds has reached the screen.
function whenDrawn(then) {
    const afterFrames = count => count ? requestAnimationFrame(() => afterFrames(count - 1)) : then();
    const pictures = Array.from(document.images, picture => picture.decode().catch(() => {}));
    requestAnimationFrame(() => Promise.all([document.fonts.ready, ...pictures]).then(() => afterFrames(3)));
}
