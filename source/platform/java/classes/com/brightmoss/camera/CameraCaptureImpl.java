package com.brightmoss.camera;

import com.brightmoss.pelio2d.Pelio2dHelper;
import com.brightmoss.util.Device;
import java.awt.Color;
import java.awt.Graphics2D;
import java.awt.image.BufferedImage;
import java.io.File;
import java.io.IOException;
import javax.imageio.ImageIO;

/** The live camera: a chosen picture (setting "photo"), or a ball that wanders over a coloured test picture. */
public final class CameraCaptureImpl {
    private static final int width = 320;
    private static final int height = 240;
    private static final long millisecondsBetweenPictures = 66;
    private static final long texture2D = 0x0DE1;

    private final BufferedImage picture = new BufferedImage(width, height, BufferedImage.TYPE_INT_ARGB);
    private BufferedImage chosen;
    private boolean front;
    private long texture;
    private long drawnAt;

    public CameraCaptureImpl() {
        Device.record();
        try {
            chosen = ImageIO.read(new File(Device.text("photo", "")));
        } catch (IOException none) {
            // The test picture then.
        }
        draw(0);
    }

    public void cleanup() {
        Device.record();
        texture = Pelio2dHelper.putTexture(texture, new byte[0], 0, 0);
    }

    public void switchCamera() {
        Device.record();
        front = !front;
    }

    /** Asked once a frame on the GL thread, so the picture is refreshed here. */
    public long getTextureName() {
        long now = System.currentTimeMillis();
        if (texture == 0 || now - drawnAt >= millisecondsBetweenPictures) {
            draw(now);
            drawnAt = now;
            texture = Pelio2dHelper.putTexture(texture, CameraEventHandlerBridge.pixelsOf(picture), width, height);
        }
        return texture;
    }

    public long getTextureTarget() {
        return texture2D;
    }

    public long getWidth() {
        return width;
    }

    public long getHeight() {
        return height;
    }

    public boolean getFocus() {
        return true;
    }

    public boolean getReady() {
        return true;
    }

    public boolean isBackCamera() {
        return !front;
    }

    public boolean isFrontCamera() {
        return front;
    }

    public boolean isOnRight() {
        return false;
    }

    public boolean previewUpsideDown() {
        return false;
    }

    /** The last four values are the wanted part of the picture, in fractions of its size. */
    public void takePhoto(long photoWidth, long photoHeight, float x, float y, float cutWidth, float cutHeight) {
        Device.record(photoWidth, photoHeight, x, y, cutWidth, cutHeight);
        boolean saved = save((int) photoWidth, (int) photoHeight, x, y, cutWidth, cutHeight);
        Pelio2dHelper.onGlThread(() -> callback(saved));
    }

    public native void callback(boolean saved);

    private boolean save(int photoWidth, int photoHeight, float x, float y, float cutWidth, float cutHeight) {
        try {
            BufferedImage photo = new BufferedImage(photoWidth, photoHeight, BufferedImage.TYPE_INT_RGB);
            Graphics2D graphics = photo.createGraphics();
            graphics.drawImage(picture, 0, 0, photoWidth, photoHeight, (int) (x * width), (int) (y * height),
                    (int) ((x + cutWidth) * width), (int) ((y + cutHeight) * height), null);
            graphics.dispose();
            File file = Device.file("assets/all/.camera-image-tmp.png");
            file.getParentFile().mkdirs();
            return ImageIO.write(photo, "png", file);
        } catch (IOException | IllegalArgumentException failure) {
            System.err.println("takePhoto: " + failure);
            return false;
        }
    }

    private void draw(long now) {
        Graphics2D graphics = picture.createGraphics();
        if (chosen != null) {
            graphics.drawImage(chosen, 0, 0, width, height, null);
        } else {
            Color[] bars = {Color.RED, Color.YELLOW, Color.GREEN, Color.BLUE};
            for (int i = 0; i < bars.length; i++) {
                graphics.setColor(bars[i]);
                graphics.fillRect(i * width / bars.length, 0, width / bars.length, height);
            }
            graphics.setColor(Color.WHITE);
            graphics.fillOval((int) (now / 10 % width) - 20, height / 2 - 20, 40, 40);
        }
        graphics.dispose();
    }
}
