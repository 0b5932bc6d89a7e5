package com.brightmoss.util;

import java.awt.GraphicsEnvironment;
import java.io.File;
import java.io.FileOutputStream;
import java.io.FileReader;
import java.io.IOException;
import java.io.OutputStream;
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
    private static final StringBuilder calls = new StringBuilder();

    // The book's start waits for this class, so it uses java.io: the channels of java.nio are slow to load.
    static {
        try (Reader reader = new FileReader(file("device.properties"), StandardCharsets.UTF_8)) {
            answers.load(reader);
        } catch (IOException | IllegalArgumentException missingOrDamaged) {
            // Every answer has a default.
        }
    }

    private Device() {
    }

    /** One line a call: the class and method that ask, and the arguments. */
    public static synchronized void record(Object... arguments) {
        StackTraceElement caller = new Throwable().getStackTrace()[1];
        String owner = caller.getClassName().substring(caller.getClassName().lastIndexOf('.') + 1);
        String list = Arrays.toString(arguments);
        String line = owner + "." + caller.getMethodName() + "(" + list.substring(1, list.length() - 1) + ")\n";
        calls.append(line);
        write("device.log", line);
    }

    /** What was recorded since the last time: for tests. */
    public static synchronized String takeCalls() {
        String taken = calls.toString();
        calls.setLength(0);
        return taken;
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

    /** Adds to a log of the writable folder; without such a folder nothing is kept. */
    public static synchronized void write(String name, String line) {
        if (folder.isEmpty())
            return;
        try (OutputStream log = new FileOutputStream(file(name), true)) {
            log.write(line.getBytes(StandardCharsets.UTF_8));
        } catch (IOException full) {
            System.err.println("Device: " + full);
        }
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
