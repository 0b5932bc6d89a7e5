package com.brightmoss.pelio2d;

/** The book's receiver of later answers. */
public final class Pelio2dHandlerExt {
    public static native void callSuccess();

    public static native void callUnSuccess();

    public static native void videoFinished();

    public static native void dialogOkClick();

    public static native void dialogClick(int button);

    /** The height of the keyboard. */
    public static native void changeRect(int height);

    public static native void callbackJS(String address, long webView);
}
