package com.brightmoss.util;

import java.awt.GraphicsEnvironment;
import java.io.File;
import java.io.FileReader;
import java.io.IOException;
import java.io.RandomAccessFile;
import java.io.Reader;
import java.nio.charset.StandardCharsets;
import java.util.Arrays;
import java.util.Properties;
import javax.swing.JOptionPane;

/**
 * The desktop in the role of a phone. It records what the book asks, and takes its answers from "device.properties" in
 * the writable folder, which the system property "book.folder" names. Where a person should answer and one can, it asks.
 */
public final class Device {
    private static final String folder = System.getProperty("book.folder", "");
    private static final Properties answers = new Properties();
    private static final int LARGEST_LOG = 1 << 20;
    /** "device.log", or null without a folder. */
    private static RandomAccessFile log;
    /** How much of it takeCalls has returned. */
    private static long taken;

    // The book's start waits for this class, so it uses java.io: the channels of java.nio are slow to load.
    static {
        try (Reader reader = new FileReader(file("device.properties"), StandardCharsets.UTF_8)) {
            answers.load(reader);
        } catch (IOException | IllegalArgumentException missingOrDamaged) {
            // Every answer has a default.
        }
        try {
            if (!folder.isEmpty())
                beginLog();
        } catch (IOException unwritable) {
            System.err.println("Device: " + unwritable);
        }
    }

    private Device() {
    }

    /** One line a call: the class and method that ask, and the arguments. Nothing is kept without a folder. */
    public static synchronized void record(Object... arguments) {
        if (log == null)
            return;
        StackTraceElement caller = new Throwable().getStackTrace()[1];
        String owner = caller.getClassName().substring(caller.getClassName().lastIndexOf('.') + 1);
        String list = Arrays.toString(arguments);
        String line = owner + "." + caller.getMethodName() + "(" + list.substring(1, list.length() - 1) + ")\n";
        byte[] bytes = line.getBytes(StandardCharsets.UTF_8);
        try {
            if (log.length() + bytes.length > LARGEST_LOG)
                beginLog();
            log.write(bytes);
        } catch (IOException full) {
            System.err.println("Device: " + full);
        }
    }

    /** What was recorded since the last time: for tests. */
    public static synchronized String takeCalls() throws IOException {
        byte[] calls = new byte[(int) (log.length() - taken)];
        log.seek(taken);
        log.readFully(calls);
        taken = log.length();
        return new String(calls, StandardCharsets.UTF_8);
    }

    /** The file becomes "device.log.1" at every start and at 1 MiB, as the book's own log does. */
    private static void beginLog() throws IOException {
        if (log != null)
            log.close();
        file("device.log").renameTo(file("device.log.1"));
        log = new RandomAccessFile(file("device.log"), "rw");
        taken = 0;
    }

    public static String text(String name, String otherwise) {
        return answers.getProperty(name, otherwise);
    }

    public static boolean flag(String name) {
        return Boolean.parseBoolean(answers.getProperty(name));
    }

    public static File file(String name) {
        return new File(folder, name);
    }

    /** The number of the chosen button. Without a person the setting "dialog" answers. */
    public static int ask(String title, String message, String... buttons) {
        try {
            if (!GraphicsEnvironment.isHeadless())
                return Math.max(0, JOptionPane.showOptionDialog(null, message, title, JOptionPane.DEFAULT_OPTION,
                        JOptionPane.PLAIN_MESSAGE, null, buttons, buttons[0]));
        } catch (LinkageError | RuntimeException noWindows) {
            // A Java without windows tells so only when it is asked for one.
        }
        return Integer.parseInt(text("dialog", "0"));
    }
}
