package com.brightmoss.pelio2d;

import com.brightmoss.camera.CameraEventHandlerBridge;
import com.brightmoss.util.Device;
import com.brightmoss.util.VolumeChecker;
import com.brightmoss.util.WebPage;
import java.awt.GraphicsEnvironment;
import java.awt.image.BufferedImage;
import java.io.File;
import java.io.IOException;
import java.net.NetworkInterface;
import java.net.SocketException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.stream.Stream;
import javax.imageio.ImageIO;

/** Every device service of the book. */
public final class Pelio2dHelperExt {
    private static final List<String> webSchemes = Arrays.asList("http", "https", "mailto");

    // Start-up

    public static boolean getFlagByNumber(int number) {
        Device.record(number);
        return Device.flag("flag" + number);
    }

    public static boolean isLanguageOn() {
        Device.record();
        return Device.flag("debugLanguageOn");
    }

    public static String initLanguageDisplay() {
        Device.record();
        return Device.text("debugLanguage", "");
    }

    public static void initVersionNumberDisplay() {
        Device.record();
    }

    public static void initMemoryDisplay() {
        Device.record();
    }

    public static void initFlagsDisplay() {
        Device.record();
    }

    public static String getValueForKey(String key, String kind, String otherwise) {
        Device.record(key, kind, otherwise);
        return Device.text(key, otherwise);
    }

    public static boolean getTestEnvEnabled() {
        Device.record();
        return Device.flag("testEnvironment");
    }

    // Device facts

    public static String getManufacturer() {
        Device.record();
        return Device.text("manufacturer", "Desktop");
    }

    public static String getVersionName() {
        Device.record();
        return Device.text("version", "1.0");
    }

    public static int getAndroidVersion() {
        Device.record();
        return Integer.parseInt(Device.text("systemVersion", "0"));
    }

    public static double getInches() {
        Device.record();
        return Double.parseDouble(Device.text("inches", "10"));
    }

    public static boolean isNetworkConnected() throws SocketException {
        Device.record();
        return NetworkInterface.networkInterfaces().anyMatch(network -> {
            try {
                return network.isUp() && !network.isLoopback();
            } catch (SocketException gone) {
                return false;
            }
        });
    }

    public static void isMuteHWButton() {
        Device.record();
        Pelio2dHelper.onGlThread(() -> VolumeChecker.volumeCallback(Device.flag("mute")));
    }

    // Addresses

    public static boolean canOpenUrl(String address) {
        Device.record(address);
        return isKnown(address);
    }

    public static boolean openUrl(String address) throws IOException {
        Device.record(address);
        // Other books are only said to be installed: there is nothing to start.
        if (webSchemes.contains(schemeOf(address)) && !GraphicsEnvironment.isHeadless())
            new ProcessBuilder("xdg-open", address).start();
        return isKnown(address);
    }

    private static boolean isKnown(String address) {
        String installed = Device.text("schemes", String.join(",", webSchemes));
        return Arrays.asList(installed.split(",")).contains(schemeOf(address));
    }

    private static String schemeOf(String address) {
        return address.split(":", 2)[0];
    }

    // Dialogs and keyboard

    public static void showDialog(String title, String message, String button) {
        Device.record(title, message, button);
        later(() -> {
            Device.ask(title, message, button);
            Pelio2dHelper.onGlThread(Pelio2dHandlerExt::dialogOkClick);
        });
    }

    public static void showDialog(String title, String message, String first, String second) {
        Device.record(title, message, first, second);
        later(() -> {
            int button = Device.ask(title, message, first, second);
            Pelio2dHelper.onGlThread(() -> Pelio2dHandlerExt.dialogClick(button));
        });
    }

    public static void setKeyboardType(int type) {
        Device.record(type);
    }

    public static void closeKeyboard() {
        Device.record();
    }

    public static void setAutotestingText(String text) {
        Device.record(text);
    }

    // Files

    /** A file or folder of the package to a place on disk. */
    public static boolean copyAssets(String from, String to) {
        Device.record(from, to);
        Path source = Path.of(System.getProperty("book.package", ""), from);
        Path target = Path.of(to);
        try (Stream<Path> all = Files.walk(source)) {
            for (Path path : (Iterable<Path>) all::iterator) {
                Path copy = target.resolve(source.relativize(path).toString());
                if (Files.isDirectory(path))
                    Files.createDirectories(copy);
                else
                    Files.copy(path, copy, StandardCopyOption.REPLACE_EXISTING);
            }
            return true;
        } catch (IOException failure) {
            System.err.println("copyAssets: " + failure);
            return false;
        }
    }

    public static void replaceFile(String from, String to) throws IOException {
        Device.record(from, to);
        Files.copy(Path.of(from), Path.of(to), StandardCopyOption.REPLACE_EXISTING);
    }

    /** Every key of the map becomes its value. */
    public static boolean replaceInFile(String path, Map<String, String> texts) throws IOException {
        Device.record(path, texts);
        String text = Files.readString(Path.of(path));
        for (Map.Entry<String, String> entry : texts.entrySet())
            text = text.replace(entry.getKey(), entry.getValue());
        Files.writeString(Path.of(path), text);
        return true;
    }

    public static void shareFile(String path, String kind, String title, String text) {
        Device.record(path, kind, title, text);
    }

    public static boolean removeUserDefault() {
        Device.record();
        return false;
    }

    // Pictures and video

    public static void saveImageToLibrary(String path) {
        Device.record(path);
        boolean saved = true;
        try {
            Path library = Device.file("library").toPath();
            Files.createDirectories(library);
            Path picture = Path.of(path);
            Files.copy(picture, library.resolve(picture.getFileName()), StandardCopyOption.REPLACE_EXISTING);
        } catch (IOException | RuntimeException failure) {
            System.err.println("saveImageToLibrary: " + failure);
            saved = false;
        }
        Pelio2dHelper.onGlThread(saved ? Pelio2dHandlerExt::callSuccess : Pelio2dHandlerExt::callUnSuccess);
    }

    /** The desktop has no player: the video ends at once. */
    public static void playVideo(String name) {
        Device.record(name);
        Pelio2dHelper.onGlThread(Pelio2dHandlerExt::videoFinished);
    }

    /** The camera and the library both show the picture that the setting "photo" names. */
    public static void showCameraView(String path, int height) {
        Device.record(path, height);
        deliverPhoto();
    }

    public static void showLibraryView() {
        Device.record();
        deliverPhoto();
    }

    /** The live camera always has a picture to show. */
    public static boolean hasCamera() {
        Device.record();
        return true;
    }

    private static void deliverPhoto() {
        later(() -> {
            BufferedImage photo = null;
            try {
                photo = ImageIO.read(new File(Device.text("photo", "")));
            } catch (IOException none) {
                // As if the person had turned back.
            }
            if (photo == null) {
                Pelio2dHelper.onGlThread(CameraEventHandlerBridge::callCancel);
                return;
            }
            int width = photo.getWidth();
            int height = photo.getHeight();
            byte[] pixels = CameraEventHandlerBridge.pixelsOf(photo);
            Pelio2dHelper.onGlThread(() -> CameraEventHandlerBridge.callSuccess(pixels, width, height));
        });
    }

    // Notifications

    public static void presentLocalNotification(String text, String button, String key, String id, boolean repeats,
            int year, int month, int day, String sound) {
        Device.record(text, button, key, id, repeats, year, month, day, sound);
    }

    public static void cancelLocalNotification(String key, String id) {
        Device.record(key, id);
    }

    // Web view and waiting

    public static void displayWebview(int x, int y, int width, int height) {
        Device.record(x, y, width, height);
        WebPage.show(x, y, width, height);
    }

    public static void updateUrl(String address) {
        Device.record(address);
        WebPage.openUrl(address);
    }

    public static void loadHtmlFromFile(String path, long webView) {
        Device.record(path, webView);
        WebPage.openFile(path, webView);
    }

    public static void callJsOnWebview(String function, Map<String, String> parameters, long webView) {
        Device.record(function, parameters, webView);
        WebPage.call(function, parameters, webView);
    }

    public static void removeWebview() {
        Device.record();
        WebPage.remove();
    }

    public static void showProgressWheel(boolean flag) {
        Device.record(flag);
    }

    public static void hideProgressWheel() {
        Device.record();
    }

    public static void showSplash(boolean flag, float first, float second, float third) {
        Device.record(flag, first, second, third);
    }

    public static void hideSplash(boolean flag, float seconds) {
        Device.record(flag, seconds);
    }

    private static void later(Runnable task) {
        Thread thread = new Thread(task, "device");
        thread.setDaemon(true);
        thread.start();
    }
}
