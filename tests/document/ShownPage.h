#pragma once

#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/EventListener.h"
#include "document/render/RenderInterface.h"
#include "document/values/SystemInterface.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Folio::Core {

/// Keeps what is drawn in a frame, as far as tests ask for it.
class DrawnFrame : public RenderInterface {
public:
    struct Quad {
        Vector2f position;
        Vector2f size;
        Colourb colour;
    };

    void RenderGeometry(Vertex* vertices, int num_vertices, unsigned short*, int, TextureHandle,
                        const Vector2f& translation) override
    {
        // Takes the vertices in groups of four, with the first and the third as opposite corners,
        // and the colour of the first. From (0, 0) to (10, 20) with a translation of (5, 5), this
        // keeps position (5, 5) and size (10, 20). A rest of fewer than four vertices is skipped.
        for (int i = 0; i + 3 < num_vertices; i += 4)
            quads.push_back({vertices[i].position + translation, vertices[i + 2].position - vertices[i].position,
                             vertices[i].colour});
    }
    void EnableScissorRegion(bool enable) override { clipped = enable; }
    void SetScissorRegion(int x, int y, int width, int height) override
    {
        // A region is kept as text, such as "0,0 100x100", which is easy to compare.
        clips.push_back(std::to_string(x) + "," + std::to_string(y) + " " + std::to_string(width) + "x" +
                        std::to_string(height));
    }
    bool GenerateTexture(TextureHandle& handle, const unsigned char*, const Vector2i&) override
    {
        // Reports success with the same handle for every texture, as no pixels are kept.
        handle = 1;
        return true;
    }
    void PushTransform(const Matrix4f& transform) override { transforms.push_back(transform); }

    std::vector<Quad> quads;
    std::vector<std::string> clips;
    std::vector<Matrix4f> transforms;
    // The last state that was set. Unlike the lists above, NextFrame doesn't reset it.
    bool clipped = false;
};

/// An engine with one context of 800 by 600, a page in it, and fingers that reach it as a host sends them.
class ShownPage : public ::testing::Test {
protected:
    ~ShownPage() noexcept override {}

    class Host : public SystemInterface {
    public:
        Time GetElapsedTime() override { return time; }
        bool LogMessage(Log::Type type, const String& message) override
        {
            // Few tests are about letters, and their pages name no font.
            if (type <= Log::Warning && message.Find("No font face defined") != 0)
                log += std::string(message.CString()) + "\n";
            return true;
        }
        void ActivateKeyboard() override { keyboard_open = true; }
        void DeactivateKeyboard() override { keyboard_open = false; }

        // Moves only when a test changes it, so repeats and delays come out the same in each run.
        Time time = 10;
        bool keyboard_open = false;
        std::string log;
    };

    class Listener : public EventListener {
    public:
        explicit Listener(std::function<void(Event&)> action) : action(std::move(action)) {}
        void ProcessEvent(Event& event) override { action(event); }

    private:
        std::function<void(Event&)> action;
    };

    void SetUp() override
    {
        // Both interfaces have to be set before Initialise, so that the engine finds them when it
        // starts.
        SetSystemInterface(&host);
        SetRenderInterface(&frame);
        ASSERT_TRUE(Initialise());
        context = CreateContext("book", Vector2i(800, 600));
        ASSERT_NE(context, nullptr);
    }

    void TearDown() override
    {
        // The context is null if SetUp failed early. It has to be released before Shutdown, and
        // the log is compared last so that messages from closing down count too.
        if (context)
            context->RemoveReference();
        Shutdown();
        EXPECT_EQ(host.log, expected_log);
    }

    ElementDocument* Show(const std::string& style, const std::string& body)
    {
        // The test's own rules come after the basic ones and so win over them where they are
        // equally specific. A div is absolute here unless the test makes it static.
        const std::string page = "<rml><head><style>body { display: block; left: 0; top: 0; width: 800px; height: "
                                 "600px; } div { display: block; position: absolute; } " +
                                 style + "</style></head><body id=\"page\">" + body + "</body></rml>";
        ElementDocument* document = context->LoadDocumentFromMemory(page.c_str());
        document->Show();
        // The context keeps the page alive, so the returned pointer stays usable until the page is
        // unloaded.
        document->RemoveReference();
        NextFrame();
        return document;
    }

    // Searches only the first document, so a page that is shown while another is open isn't found
    // by this.
    Element* Find(const char* id) { return context->GetDocument(0)->GetElementById(id); }

    void NextFrame()
    {
        // The lists are emptied first, so they hold the drawing of this frame alone.
        frame.quads.clear();
        frame.clips.clear();
        frame.transforms.clear();
        context->Update();
        context->Render();
    }

    /// Runs on each such event that reaches the element.
    void On(Element* element, const char* event, std::function<void(Event&)> action)
    {
        // The element gets a bare pointer. Each listener is allocated by itself, so its address
        // stays the same when the vector grows.
        listeners.push_back(std::make_unique<Listener>(std::move(action)));
        element->AddEventListener(event, listeners.back().get());
    }

    /// Writes down "event target" for each event that is dispatched in the page.
    void Record(std::initializer_list<const char*> events)
    {
        for (const char* event : events) {
            // Listens at the root and notes the element that was the target, such as "click lamp".
            // Events that don't reach the root aren't written down.
            On(context->GetRootElement(), event, [this](Event& heard) {
                record.push_back(std::string(heard.GetType().CString()) + " " +
                                 heard.GetTargetElement()->GetId().CString());
            });
        }
    }
    // Leaves the record empty, so each call gives only what happened since the last one.
    std::vector<std::string> TakeRecord() { return std::exchange(record, {}); }

    // The first finger plays the mouse too.

    void Down(int x, int y, int finger = 0)
    {
        // The mouse is moved first because the button event has no position of its own. Other
        // fingers send only touches, so they can't disturb the mouse.
        if (finger == 0) {
            context->ProcessMouseMove(x, y, 0);
            context->ProcessMouseButtonDown(0, 0);
        }
        context->ProcessTouchEvent("touchbegan", x, y, finger);
    }
    void Move(int x, int y, int finger = 0)
    {
        if (finger == 0)
            context->ProcessMouseMove(x, y, 0);
        context->ProcessTouchEvent("touchmoved", x, y, finger);
    }
    void Up(int x, int y, int finger = 0)
    {
        // The mouse is moved once more, so the button is released at the point where the finger
        // leaves, even without a Move before.
        if (finger == 0) {
            context->ProcessMouseMove(x, y, 0);
            context->ProcessMouseButtonUp(0, 0);
        }
        context->ProcessTouchEvent("touchended", x, y, finger);
    }
    void Tap(int x, int y)
    {
        Down(x, y);
        Up(x, y);
    }

    Host host;
    DrawnFrame frame;
    Context* context = nullptr;
    // What the log must hold at the end. It is empty unless a test sets it, so a test that
    // provokes a warning must either name it here or take it out of the log.
    std::string expected_log;

private:
    // Listeners outlive the elements, which tell them when they are detached.
    std::vector<std::unique_ptr<Listener>> listeners;
    std::vector<std::string> record;
};

} // namespace Folio::Core
