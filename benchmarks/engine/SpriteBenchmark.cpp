/*
 * Compares the engine with SDL's renderer at drawing the same moving sprites. A Swarm holds the
 * positions and the sheet; EngineSprites and SdlSprites each build their own window and textures
 * from it and draw it through a method of the same form. In every pass the swarm moves once, then
 * both draw that state one after the other and are timed apart. The engine's time is the reported
 * one, SDL's goes into the counters.
 */
#include "desktop/WindowHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/scene/Sprite.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>
#include <chrono>
#include <random>

using namespace pelio2d;

namespace {

// The sheet holds 128 / 16 = 8 pictures in a row and 64 in all.
constexpr int spriteCount = 10000, sheetSide = 128, side = 16;

/// The same small pictures of one sheet on the same ways, for whoever draws them.
struct Swarm {
    struct Member {
        Rect picture;
        Vec2 position, speed;
    };

    std::vector<Member> members;
    std::vector<unsigned char> sheet;

    Swarm()
    {
        // Has its default seed, so every run gets the same swarm.
        std::minstd_rand chance;
        auto any = [&](float most) { return most * chance() / chance.max(); };
        // Goes through the 64 pictures row by row and then starts over: sprite 10 gets column 2 of
        // row 1, at (32, 16). The speeds lie between -2 and 2 a frame on each axis.
        for (int i = 0; i < spriteCount; ++i)
            members.push_back(
                {Rect(i % 8 * side, i / 8 % 8 * side, side, side), {any(1366), any(768)}, {any(4) - 2, any(4) - 2}});
        for (int y = 0; y < sheetSide; ++y)
            for (int x = 0; x < sheetSide; ++x) {
                // A disc around the middle of each picture. The corner pixel is 10.6 away and
                // becomes transparent, pixel (7, 7) is 0.7 away and opaque.
                bool inside = std::hypot(x % side - 7.5f, y % side - 7.5f) < 7.5f;
                sheet.insert(sheet.end(), {uint8_t(x * 2), uint8_t(y * 2), 200, uint8_t(inside ? 255 : 0)});
            }
    }

    void move()
    {
        for (Member& member : members) {
            // A sprite may stand outside for one frame before it turns: from x = 1365 with speed 2
            // it gets to 1367, the speed becomes -2, and the next step leads back to 1365.
            member.position = member.position + member.speed;
            if (member.position.x < 0 || member.position.x > 1366)
                member.speed.x = -member.speed.x;
            if (member.position.y < 0 || member.position.y > 768)
                member.speed.y = -member.speed.y;
        }
    }
};

class EngineSprites {
public:
    explicit EngineSprites(const Swarm& swarm)
    {
        Director& director = Director::shared();
        director.setView(View::create("sprites"));
        Image image;
        image.setPixels(swarm.sheet.data(), sheetSide, sheetSide, false);
        Ref<Texture> sheet = Ref<Texture>::adopt(new Texture);
        sheet->initWithImage(image);
        Scene* scene = Scene::create();
        for (const Swarm::Member& member : swarm.members) {
            _sprites.push_back(Sprite::create(sheet, member.picture));
            scene->addChild(_sprites.back());
        }
        director.runWithScene(scene);
        director.startLoop();
        // The window and context that are current now are the engine's. They are kept because
        // SdlSprites makes a context of its own later, and draw has to switch back.
        _window = SDL_GL_GetCurrentWindow();
        _context = SDL_GL_GetCurrentContext();
    }

    void draw(const Swarm& swarm)
    {
        SDL_GL_MakeCurrent(_window, _context);
        // Sprite i belongs to member i, as the constructor went through the members in this order.
        for (int i = 0; i < spriteCount; ++i)
            _sprites[i]->setPosition(swarm.members[i].position);
        Director::shared().runFrame();
        // Waits until the driver has drawn, so that the time covers more than the queueing of
        // commands.
        glFinish();
    }

private:
    std::vector<Sprite*> _sprites;
    SDL_Window* _window;
    SDL_GLContext _context;
};

class SdlSprites {
public:
    explicit SdlSprites(const Swarm& swarm)
    {
        // Has to come before the renderer is made, which then picks OpenGL ES 2 as its driver.
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
        _window = SDL_CreateWindow("SDL", 0, 0, 1366, 768, SDL_WINDOW_OPENGL);
        _renderer = SDL_CreateRenderer(_window, -1, SDL_RENDERER_ACCELERATED);
        _sheet = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, sheetSide, sheetSide);
        SDL_UpdateTexture(_sheet, nullptr, swarm.sheet.data(), sheetSide * 4);
        SDL_SetTextureBlendMode(_sheet, SDL_BLENDMODE_BLEND);
        // As the engine's textures are.
        SDL_SetTextureScaleMode(_sheet, SDL_ScaleModeLinear);
    }

    ~SdlSprites()
    {
        // The sheet needs no call of its own: SDL frees a renderer's textures along with it.
        SDL_DestroyRenderer(_renderer);
        SDL_DestroyWindow(_window);
    }

    void draw(const Swarm& swarm)
    {
        SDL_SetRenderDrawColor(_renderer, 0, 0, 0, 255);
        SDL_RenderClear(_renderer);
        for (const Swarm::Member& member : swarm.members) {
            SDL_Rect from{int(member.picture.origin.x), int(member.picture.origin.y), side, side};
            // The engine gives the middle of a sprite with y going up, SDL wants the upper left
            // corner with y going down: (100, 700) becomes (92, 60).
            SDL_FRect to{member.position.x - side / 2, 768 - member.position.y - side / 2, side, side};
            SDL_RenderCopyF(_renderer, _sheet, &from, &to);
        }
        SDL_RenderPresent(_renderer);
        glFinish();
    }

private:
    SDL_Window* _window;
    SDL_Renderer* _renderer;
    SDL_Texture* _sheet;
};

template <class Sprites>
double secondsOf(Sprites& sprites, const Swarm& swarm)
{
    auto start = std::chrono::steady_clock::now();
    sprites.draw(swarm);
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double middle(std::vector<double>& values)
{
    // Puts only the middle value in its place and leaves the caller's list reordered. The list
    // must not be empty.
    std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
    return values[values.size() / 2];
}

} // namespace

/// 10,000 small moving sprites of one sheet. SDL's own renderer draws the same ones in turn, on the same driver; the
/// bar is a share of 1 or less ("ofSdl").
static void movingSprites(benchmark::State& state)
{
    // SDL reads this when its video part starts, so it has to be set first.
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    desktop::WindowHost host({});
    Swarm swarm;
    // Must be made before SdlSprites, or the current window that it remembers would be the wrong
    // one.
    EngineSprites ours(swarm);
    SdlSprites theirs(swarm);

    std::vector<double> ourTimes, theirTimes;
    for (auto _ : state) {
        swarm.move();
        ourTimes.push_back(secondsOf(ours, swarm));
        theirTimes.push_back(secondsOf(theirs, swarm));
        state.SetIterationTime(ourTimes.back());
    }
    state.counters["sdlMilliseconds"] = middle(theirTimes) * 1000;
    state.counters["ofSdl"] = middle(ourTimes) / middle(theirTimes);
}
BENCHMARK(movingSprites)->UseManualTime()->Iterations(300)->Unit(benchmark::kMillisecond);
