/*
 * Gives a test a scene, a headless host to draw it and ways to read the result back as colours. A
 * test builds pictures from letters, adds sprites made of them, lets the host or the director run
 * a frame and then compares points with letters again. Files written through the fixture land in
 * the folder set as the search path, so they can be loaded by their bare names.
 */
#pragma once

#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "support/CapturedLog.h"
#include "support/TempPackage.h"

#include <cstdlib>
#include <fstream>
#include <gmock/gmock.h>

namespace pelio2d {

/// A real picture of a scene, looked at pixel by pixel. Log lines are collected.
class GlFixture : public testing::Test {
protected:
    GlFixture()
    {
        Files::setSearchPaths({BOOK_TEST_OUTPUT});
        // The host is a member and so exists before this body runs, which the view relies on for
        // its context.
        director.setView(View::create("test"));
        director.replaceScene(scene);
    }

    void TearDown() override
    {
        // The director outlives the fixture. It gets an empty scene and draws it once here, while
        // the host and its context still exist.
        director.replaceScene(Scene::create());
        director.runFrame();
    }

    /// The colours of some points, each a letter: black, red, green, blue, yellow, white, grey (half white), or "?".
    std::string colours(const std::vector<Vec2>& points)
    {
        static const std::pair<char, ByteColour> known[] = {
            {'k', {0, 0, 0, 0}},     {'r', {255, 0, 0, 0}},     {'g', {0, 255, 0, 0}},    {'b', {0, 0, 255, 0}},
            {'y', {255, 255, 0, 0}}, {'w', {255, 255, 255, 0}}, {'h', {128, 128, 128, 0}}};
        std::string letters;
        for (Vec2 point : points) {
            ByteColour colour = host.colourAt(point.x, point.y);
            char letter = '?';
            // Each channel may be off by up to 5, so 'h' takes greys from 123 to 133 and a grey of
            // 106 gives '?'. Alpha is not compared.
            for (auto& [name, wanted] : known)
                if (std::abs(colour.r - wanted.r) < 6 && std::abs(colour.g - wanted.g) < 6 &&
                    std::abs(colour.b - wanted.b) < 6)
                    letter = name;
            letters += letter;
        }
        return letters;
    }

    /// A picture from letters, one string a row from the top, each letter a square of `scale` pixels.
    static Image picture(const std::vector<std::string>& rows, int scale)
    {
        std::vector<unsigned char> pixels;
        // The first row sets the width, so there must be one and no other may be shorter. For {"g
        // "} at scale 20, x from 0 to 19 falls on 'g' and from 20 to 39 on the space.
        for (size_t y = 0; y < rows.size() * scale; ++y)
            for (size_t x = 0; x < rows[0].size() * scale; ++x) {
                char letter = rows[y / scale][x / scale];
                bool white = letter == 'w';
                // The four values are red, green, blue and alpha. Only a space is transparent; 'k'
                // lights no channel and gives opaque black.
                for (bool on : {white || letter == 'r' || letter == 'y', white || letter == 'g' || letter == 'y',
                                white || letter == 'b', letter != ' '})
                    pixels.push_back(on ? 255 : 0);
            }
        Image image;
        image.setPixels(pixels.data(), rows[0].size() * scale, rows.size() * scale, false);
        return image;
    }

    static Texture* texture(const std::vector<std::string>& rows, int scale)
    {
        auto* made = pooled(new Texture);
        made->initWithImage(picture(rows, scale));
        // Without smoothing the squares keep hard edges, so a point near a border does not read as
        // a mixture.
        made->setSmooth(false);
        return made;
    }

    Sprite* add(Sprite* sprite, float x, float y)
    {
        sprite->setPosition(x, y);
        scene->addChild(sprite);
        return sprite;
    }

    static std::string write(const std::string& name, const std::string& bytes)
    {
        return support::writeFile(BOOK_TEST_OUTPUT "/" + name, bytes);
    }

    Director& director = Director::shared();
    // Declared before the scene and therefore destroyed after it, so what the scene holds can be
    // released while the context is still there.
    desktop::HeadlessHost host;
    const Ref<Scene> scene = Scene::create();
    support::CapturedLog log;
};

} // namespace pelio2d
