package android.content.res;

/** The token that native code is handed as the package. On the desktop it opens the package by itself. */
public final class AssetManager {
}
