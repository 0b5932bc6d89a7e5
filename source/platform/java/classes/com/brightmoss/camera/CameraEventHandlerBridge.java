package com.brightmoss.camera;

import java.awt.image.BufferedImage;

public final class CameraEventHandlerBridge {
    /** Four bytes a pixel: red, green, blue, alpha. */
    public static native void callSuccess(byte[] pixels, int width, int height);

    public static native void callCancel();

    public static byte[] pixelsOf(BufferedImage picture) {
        int width = picture.getWidth();
        int height = picture.getHeight();
        int[] colours = picture.getRGB(0, 0, width, height, null, 0, width);
        byte[] pixels = new byte[colours.length * 4];
        for (int i = 0; i < colours.length; i++) {
            pixels[i * 4] = (byte) (colours[i] >> 16);
            pixels[i * 4 + 1] = (byte) (colours[i] >> 8);
            pixels[i * 4 + 2] = (byte) colours[i];
            pixels[i * 4 + 3] = (byte) (colours[i] >>> 24);
        }
        return pixels;
    }
}
