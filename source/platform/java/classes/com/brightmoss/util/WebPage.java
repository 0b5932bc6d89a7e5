package com.brightmoss.util;

import com.brightmoss.pelio2d.Pelio2dHandlerExt;
import com.brightmoss.pelio2d.Pelio2dHelper;
import java.util.Map;
import java.util.Set;
import java.util.TreeMap;
import java.util.stream.Collectors;

/**
 * The activity's one web view. The platform's browser shows the page; its native methods and this class's state belong
 * to the GL thread. A navigation to any scheme but those of the web is a message of the page to the book.
 */
public final class WebPage {
    private static final Set<String> loadedSchemes = Set.of("file", "about", "http", "https");
    /** The book's handle of the bridge that gets the messages; 0 for none. */
    private static long receiver;

    private WebPage() {
    }

    /** In pixels from the top left of the frame. */
    public static void show(int x, int y, int width, int height) {
        Pelio2dHelper.onGlThread(() -> place(x, y, width, height));
    }

    public static void openUrl(String address) {
        if (!address.isEmpty())
            Pelio2dHelper.onGlThread(() -> loadUrl(address));
    }

    public static void openFile(String name, long handle) {
        Pelio2dHelper.onGlThread(() -> {
            receiver = handle;
            loadFile(name);
        });
    }

    /** Calls a global function of the page with one object. Name and texts are quoted, so they cannot be code. */
    public static void call(String function, Map<String, String> parameters, long handle) {
        String members = new TreeMap<>(parameters).entrySet().stream()
                .map(entry -> quote(entry.getKey()) + ":" + quote(entry.getValue())).collect(Collectors.joining(","));
        Pelio2dHelper.onGlThread(() -> {
            receiver = handle;
            evaluate("window[" + quote(function) + "]({" + members + "});");
        });
    }

    public static void remove() {
        Pelio2dHelper.onGlThread(() -> {
            receiver = 0;
            destroy();
        });
    }

    private static String quote(String text) {
        StringBuilder quoted = new StringBuilder("\"");
        for (char unit : text.toCharArray()) {
            if (unit < ' ' || unit > '~' || unit == '"' || unit == '\\')
                quoted.append("\\u").append(Integer.toHexString(0x10000 | unit).substring(1));
            else
                quoted.append(unit);
        }
        return quoted.append('"').toString();
    }

    /** From the browser, for every navigation. */
    private static boolean shouldLoad(String address) {
        if (loadedSchemes.contains(address.split(":", 2)[0]))
            return true;
        tellBook(address);
        return false;
    }

    /** From the browser: it has failed, and the person wants to leave. */
    private static void requestClose() {
        tellBook("view://closeFailedView");
    }

    private static void tellBook(String address) {
        long handle = receiver;
        Pelio2dHelper.onGlThread(() -> Pelio2dHandlerExt.callbackJS(address, handle));
    }

    private static native void place(int x, int y, int width, int height);

    private static native void loadUrl(String address);

    private static native void loadFile(String name);

    private static native void evaluate(String script);

    private static native void destroy();
}
