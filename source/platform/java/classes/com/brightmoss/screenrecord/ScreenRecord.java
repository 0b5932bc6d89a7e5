package com.brightmoss.screenrecord;

import com.brightmoss.util.Device;
import com.brightmoss.util.MovieWriter;
import java.io.IOException;
import java.nio.ByteBuffer;

/** Films what the book draws between beforeFrame and afterFrame. GL thread. */
public final class ScreenRecord {
    private static int width, height;
    private static long time;
    private static MovieWriter movie;

    private static native void bindSurface(int width, int height);

    /** Reads the surface into the buffer, when there is one. */
    private static native void unbindSurface(ByteBuffer pixels);

    private static native void releaseSurface();

    /** The size of the films that start from now on. */
    public static void init(int filmWidth, int filmHeight) {
        Device.record(filmWidth, filmHeight);
        width = filmWidth;
        height = filmHeight;
    }

    /** A film that is still open is finished first. */
    public static void start(String path) throws IOException, InterruptedException {
        Device.record(path);
        finish();
        movie = new MovieWriter(path, MovieWriter.Format.RGBA, width, height);
        // Makes the surface, which keeps this size until the film ends.
        bindSurface(width, height);
        unbindSurface(null);
    }

    public static void setPresentationTime(long milliseconds) {
        time = milliseconds;
    }

    public static void beforeFrame() {
        bindSurface(width, height);
    }

    public static void afterFrame() {
        ByteBuffer pixels = movie == null ? null : movie.takeBuffer();
        unbindSurface(pixels);
        if (pixels != null)
            movie.write(pixels, time);
    }

    /** The book's clock stands still during a pause, so the film needs no mark. */
    public static void pause() {
        Device.record();
    }

    public static void resume() {
        Device.record();
    }

    public static void stop() throws IOException, InterruptedException {
        Device.record();
        finish();
    }

    private static void finish() throws IOException, InterruptedException {
        MovieWriter open = movie;
        movie = null;
        releaseSurface();
        if (open != null)
            open.finish();
    }
}
