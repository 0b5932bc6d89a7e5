package com.tarnwell.audiorecord;

public final class AudioRecordEventHandlerBridge {
    public static native void callRecordingEnd(int result);
}
