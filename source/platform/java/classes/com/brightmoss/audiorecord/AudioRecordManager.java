package com.brightmoss.audiorecord;

import com.brightmoss.pelio2d.Pelio2dHelper;
import com.brightmoss.util.Device;
import com.tarnwell.audiorecord.AudioRecordEventHandlerBridge;
import java.io.File;
import java.io.IOException;
import javax.sound.sampled.AudioFileFormat;
import javax.sound.sampled.AudioFormat;
import javax.sound.sampled.AudioInputStream;
import javax.sound.sampled.AudioSystem;
import javax.sound.sampled.Clip;
import javax.sound.sampled.FloatControl;
import javax.sound.sampled.LineUnavailableException;
import javax.sound.sampled.TargetDataLine;
import javax.sound.sampled.UnsupportedAudioFileException;

/** Records the microphone as WAV. Numbered recordings lie beside the named ones in the writable folder. */
public final class AudioRecordManager {
    private static final AudioFormat format = new AudioFormat(44100, 16, 1, true, false);
    private static TargetDataLine microphone;
    private static Clip playing;
    private static float volume = 1;
    private static int recordings;

    public static boolean startRecording_(float seconds) {
        return startRecordingWithFilename_(seconds, numbered(++recordings).getPath());
    }

    /** False without a microphone. Recording ends by itself after the seconds, when they are positive. */
    public static synchronized boolean startRecordingWithFilename_(float seconds, String path) {
        Device.record(seconds, path);
        stopRecording_();
        TargetDataLine line;
        try {
            line = AudioSystem.getTargetDataLine(format);
            line.open(format);
        } catch (LineUnavailableException | IllegalArgumentException | LinkageError none) {
            return false;
        }
        microphone = line;
        line.start();
        long frames = seconds > 0 ? (long) (seconds * format.getFrameRate()) : AudioSystem.NOT_SPECIFIED;
        Thread writer = new Thread(() -> write(line, frames, new File(path)), "microphone");
        writer.setDaemon(true);
        writer.start();
        return true;
    }

    public static synchronized void stopRecording_() {
        if (microphone == null)
            return;
        microphone.stop();
        microphone.close();
        microphone = null;
    }

    public static synchronized int playRecord_(int number) {
        Device.record(number);
        stopRecord_(number);
        try (AudioInputStream sound = AudioSystem.getAudioInputStream(numbered(number))) {
            playing = AudioSystem.getClip();
            playing.open(sound);
            setVolume_(volume);
            playing.start();
            return number;
        } catch (IOException | UnsupportedAudioFileException | LineUnavailableException | IllegalArgumentException
                | LinkageError silent) {
            return 0;
        }
    }

    public static synchronized void stopRecord_(int number) {
        if (playing != null)
            playing.close();
        playing = null;
    }

    public static boolean deleteRecord_(int number) {
        Device.record(number);
        return numbered(number).delete();
    }

    public static synchronized void setVolume_(float value) {
        volume = value;
        if (playing != null && playing.isControlSupported(FloatControl.Type.MASTER_GAIN)) {
            FloatControl gain = (FloatControl) playing.getControl(FloatControl.Type.MASTER_GAIN);
            float decibels = (float) (20 * Math.log10(Math.max(value, 1e-4)));
            gain.setValue(Math.max(gain.getMinimum(), Math.min(gain.getMaximum(), decibels)));
        }
    }

    public static float getVolume_() {
        return volume;
    }

    private static File numbered(int number) {
        return Device.file("record-" + number + ".wav");
    }

    private static void write(TargetDataLine line, long frames, File file) {
        int result = 1;
        try (AudioInputStream sound = new AudioInputStream(new AudioInputStream(line), format, frames)) {
            AudioSystem.write(sound, AudioFileFormat.Type.WAVE, file);
        } catch (IOException failure) {
            System.err.println("AudioRecordManager: " + failure);
            result = 0;
        }
        line.close();
        int answer = result;
        Pelio2dHelper.onGlThread(() -> AudioRecordEventHandlerBridge.callRecordingEnd(answer));
    }
}
