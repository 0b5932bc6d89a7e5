package com.brightmoss.encoder;

import com.brightmoss.util.MovieWriter;
import java.io.IOException;
import java.nio.ByteBuffer;

/** Makes a film of planar YUV 4:2:0 frames. */
public final class Encoder {
    private static final int YUV_420_PLANAR = 19;

    private final int width, height;
    private MovieWriter movie;

    public Encoder(int width, int height) {
        if (width <= 0 || height <= 0 || width % 2 != 0 || height % 2 != 0)
            throw new IllegalArgumentException("YUV 4:2:0 needs even sides, not " + width + " x " + height);
        this.width = width;
        this.height = height;
    }

    public int getColorFormat() {
        return YUV_420_PLANAR;
    }

    public void startRecording(String path) throws IOException, InterruptedException {
        stopRecording();
        movie = new MovieWriter(path, MovieWriter.Format.I420, width, height);
    }

    public void writeFrame(long milliseconds, byte[] frame) {
        if (frame.length != width * height * 3 / 2)
            throw new IllegalArgumentException("A frame of " + frame.length + " bytes does not fit the film");
        ByteBuffer pixels = movie.takeBuffer();
        if (pixels != null)
            movie.write(pixels.put(frame), milliseconds);
    }

    public void stopRecording() throws IOException, InterruptedException {
        MovieWriter open = movie;
        movie = null;
        if (open != null)
            open.finish();
    }
}
