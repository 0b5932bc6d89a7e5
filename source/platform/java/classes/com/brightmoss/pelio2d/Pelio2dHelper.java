package com.brightmoss.pelio2d;

import android.content.res.AssetManager;
import com.brightmoss.util.Device;
import java.util.Locale;

/** The platform's own helper. */
public final class Pelio2dHelper {
    private static final AssetManager assets = new AssetManager();

    static {
        try {
            // Java finds the native methods of all these classes only in a library that one of them has loaded.
            System.loadLibrary("book");
        } catch (UnsatisfiedLinkError noBook) {
            System.err.println("Pelio2dHelper: answers will not reach the book: " + noBook.getMessage());
        }
    }

    public static AssetManager getAssetManager() {
        return assets;
    }

    public static String getLanguage() {
        return Device.text("language", Locale.getDefault().toString());
    }

    /** The only road back into the book: everything that calls its native methods goes through here. */
    public static native void onGlThread(Runnable task);

    /** On the GL thread: fills the texture, or a new one for 0, and answers its name. No pixels let it go. */
    public static native long putTexture(long name, byte[] pixels, int width, int height);
}
