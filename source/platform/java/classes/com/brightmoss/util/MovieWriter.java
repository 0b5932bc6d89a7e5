package com.brightmoss.util;

import java.io.File;
import java.io.IOException;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.nio.channels.Channels;
import java.nio.channels.WritableByteChannel;
import java.nio.charset.StandardCharsets;
import java.util.ArrayList;
import java.util.List;
import java.util.Queue;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.ConcurrentLinkedQueue;
import java.util.concurrent.ForkJoinPool;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.TimeUnit;

/**
 * Writes one MP4 file through ffmpeg, which runs as a child process and ends when its pipe closes.
 *
 * Raw frames on a pipe have no times, so they are wrapped as IVF. A write to the pipe blocks for longer than a frame may
 * take; a thread does it, and frames wait for it in a bounded number of buffers.
 */
public final class MovieWriter {
    /** By their IVF names. RGBA comes from GL, bottom row first. */
    public enum Format { RGBA, I420 }

    private static final int BUFFER_BUDGET = 64 << 20;
    /** A new buffer takes milliseconds, so another thread keeps so many ready. */
    private static final int READY_BUFFERS = 3;
    private static final int FINISH_SECONDS = 60;

    private static final class Frame {
        final ByteBuffer pixels;
        final long time;

        Frame(ByteBuffer pixels, long time) {
            this.pixels = pixels;
            this.time = time;
        }
    }

    private static final Frame END = new Frame(null, 0);
    /** From films that have ended, for the next ones: the garbage collector frees direct memory late. */
    private static final Queue<ByteBuffer> kept = new ConcurrentLinkedQueue<>();

    private final String path;
    private final int frameBytes;
    private final Process ffmpeg;
    private final Thread thread;
    private final BlockingQueue<Frame> frames = new LinkedBlockingQueue<>();
    private final Queue<ByteBuffer> spare = new ConcurrentLinkedQueue<>();
    private int buffersLeft;
    private long lastTime = -1;

    /** Throws when the file cannot be made or ffmpeg is not installed. */
    public MovieWriter(String path, Format format, int width, int height) throws IOException {
        this.path = path;
        frameBytes = format == Format.RGBA ? width * height * 4 : width * height * 3 / 2;
        buffersLeft = Math.max(2, BUFFER_BUDGET / frameBytes);
        File folder = new File(path).getAbsoluteFile().getParentFile();
        if (!folder.isDirectory() || !folder.canWrite())
            throw new IOException(path + " cannot be written");

        ffmpeg = new ProcessBuilder(command(format)).redirectOutput(ProcessBuilder.Redirect.DISCARD)
                .redirectError(ProcessBuilder.Redirect.INHERIT).start();
        ByteBuffer header = littleEndian(32).put("DKIF".getBytes(StandardCharsets.US_ASCII)).putShort((short) 0)
                .putShort((short) 32).put(format.name().getBytes(StandardCharsets.US_ASCII)).putShort((short) width)
                .putShort((short) height).putInt(1000).putInt(1);
        thread = new Thread(() -> feed(header), "MovieWriter");
        thread.setDaemon(true);
        thread.start();
        reuseBuffers();
        for (int i = spare.size(); i < READY_BUFFERS; i++)
            orderBuffer();
    }

    /** Direct, with room for one frame, to be given to write. Null while ffmpeg lags behind: the frame is then dropped. */
    public ByteBuffer takeBuffer() {
        ByteBuffer buffer = spare.poll();
        if (buffer != null && spare.size() < READY_BUFFERS - 1)
            orderBuffer();
        if (buffer != null || buffersLeft == 0)
            return buffer;
        buffersLeft--;
        return ByteBuffer.allocateDirect(frameBytes);
    }

    /** A time that does not rise is moved just behind the one before. */
    public void write(ByteBuffer pixels, long milliseconds) {
        lastTime = Math.max(milliseconds, lastTime + 1);
        frames.add(new Frame(pixels, lastTime));
    }

    /** Returns when the file is complete, and throws when it is not. */
    public void finish() throws IOException, InterruptedException {
        frames.add(END);
        if (!ffmpeg.waitFor(FINISH_SECONDS, TimeUnit.SECONDS))
            ffmpeg.destroyForcibly().waitFor();
        thread.join();
        kept.addAll(spare);
        if (ffmpeg.exitValue() != 0)
            throw new IOException("ffmpeg could not write " + path);
    }

    private void reuseBuffers() {
        for (ByteBuffer buffer; buffersLeft > 0 && (buffer = kept.poll()) != null;) {
            if (buffer.capacity() >= frameBytes) {
                spare.add(buffer);
                buffersLeft--;
            }
        }
    }

    private void orderBuffer() {
        if (buffersLeft == 0)
            return;
        buffersLeft--;
        ForkJoinPool.commonPool().execute(() -> spare.add(ByteBuffer.allocateDirect(frameBytes)));
    }

    private List<String> command(Format format) {
        // H.264 takes even sizes only.
        String filter = (format == Format.RGBA ? "vflip," : "") + "crop=trunc(iw/2)*2:trunc(ih/2)*2";
        List<String> words = new ArrayList<>(List.of(("ffmpeg -v error -y -f ivf -c:v rawvideo -i pipe:0 -vf " + filter
                + " -fps_mode passthrough -enc_time_base 1:1000 -c:v libx264 -preset ultrafast -threads 2"
                + " -pix_fmt yuv420p -colorspace smpte170m -color_range tv -movflags +faststart -f mp4").split(" ")));
        words.add("file:" + path);
        return words;
    }

    private void feed(ByteBuffer header) {
        try (WritableByteChannel pipe = Channels.newChannel(ffmpeg.getOutputStream())) {
            pipe.write(header.clear());
            for (Frame frame = frames.take(); frame != END; frame = frames.take()) {
                pipe.write(littleEndian(12).putInt(frameBytes).putLong(frame.time).clear());
                pipe.write(frame.pixels.clear().limit(frameBytes));
                spare.add(frame.pixels.clear());
            }
        } catch (IOException | InterruptedException brokenPipe) {
            // ffmpeg has ended; finish reports its exit code.
        }
    }

    private static ByteBuffer littleEndian(int size) {
        return ByteBuffer.allocate(size).order(ByteOrder.LITTLE_ENDIAN);
    }
}
