package com.brightmoss.camera;

import com.brightmoss.pelio2d.Pelio2dHelper;
import com.brightmoss.util.Device;
import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.image.BufferedImage;
import java.io.File;
import java.io.IOException;
import javax.imageio.ImageIO;

/** The live camera: a chosen picture (setting "photo"), or somebody who smiles and moves a little. */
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
            drawFace(graphics, width / 2 + (int) (30 * Math.sin(now / 700.0)), now % 3000 < 150);
        }
        graphics.dispose();
    }

    private void drawFace(Graphics2D graphics, int x, boolean blinks) {
        graphics.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
        graphics.setColor(new Color(front ? 0x8fb7c9 : 0xe8b48a));
        graphics.fillRect(0, 0, width, height);
        graphics.setColor(new Color(0x5a3a3a));
        graphics.fillOval(x - 78, 34, 156, 170);
        graphics.setColor(new Color(0xb0472f));
        graphics.fillOval(x - 90, 196, 180, 120);
        graphics.setColor(new Color(0xf2c9a1));
        graphics.fillOval(x - 62, 64, 124, 142);
        graphics.setColor(new Color(0xe9a58a));
        graphics.fillOval(x - 50, 138, 24, 18);
        graphics.fillOval(x + 26, 138, 24, 18);
        graphics.setColor(new Color(0x3a2a3c));
        graphics.setStroke(new BasicStroke(5, BasicStroke.CAP_ROUND, BasicStroke.JOIN_ROUND));
        for (int eye : new int[] {x - 28, x + 28}) {
            graphics.drawLine(eye, blinks ? 126 : 120, eye, blinks ? 126 : 128);
        }
        graphics.drawArc(x - 24, 136, 48, 34, 200, 140);
    }
}
