package com.brightmoss.util;

public final class VolumeChecker {
    public static native void volumeCallback(boolean silent);
}
