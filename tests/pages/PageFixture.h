/*
 * Starts the engine without a window for each test, with the scripts, the document engine and one
 * font set up, and puts an empty scene on show. A test hands over style and markup as text. They
 * are written to a file, the file is loaded as a page, and the page joins the scene, where frames
 * of the host draw it. Tests then reach into the page's document or read back the colour of a
 * drawn point. At the end the pages go first and the scene after them, while the host can still
 * run a frame.
 */
#pragma once

#include "desktop/HeadlessHost.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/text/FontDatabase.h"
#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "screens/book/scripts/KavoModule.h"
#include "support/CapturedLog.h"
#include "support/Fonts.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

/// Pages in a running scene, with the interpreter, the document engine and real GL.
class PageFixture : public testing::Test {
protected:
    using Ref = pelio2d::Ref<RML>;

    PageFixture()
    {
        pelio2d::Package::setFolder(BOOK_TEST_PACKAGE "/");
        pelio2d::Files::setSearchPaths({BOOK_TEST_OUTPUT});
        director.setView(pelio2d::View::create("pages"));
        FolioGlue::addScriptModule(initkavo);
        FolioGlue::instance();
        // Loaded once in a process, however many tests run in it; later fixtures only check the
        // first result again.
        static const bool hasFont = Folio::Core::FontDatabase::LoadFontFace(
            support::fonts::sans, "Sans", Folio::Core::Font::STYLE_NORMAL, Folio::Core::Font::WEIGHT_NORMAL);
        EXPECT_TRUE(hasFont);
        director.replaceScene(scene);
    }

    void TearDown() override
    {
        // Pages end before what the test put into them.
        scene->removeAllChildren();
        director.replaceScene(pelio2d::Scene::create());
        host.frames(1);
    }

    /// A page of 400 x 300, with its lower left corner at the place.
    RML* show(const std::string& style, const std::string& body, float x = 0, float y = 0)
    {
        return open("<style>" + style + "</style>", body, x, y);
    }
    RML* open(const std::string& head, const std::string& body, float x = 0, float y = 0)
    {
        RML* page = RML::create(write(head, body), {400, 300});
        page->setPosition(x, y);
        scene->addChild(page);
        return page;
    }
    /// The path of the page's file.
    static std::string write(const std::string& head, const std::string& body)
    {
        // Counts the pages of this process, so a test that opens several gets a file for each: the
        // second page of a test called Draws is Draws2.rml.
        static int count = 0;
        // Tests run side by side.
        const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
        const std::string path = BOOK_TEST_OUTPUT "/" + test + std::to_string(++count) + ".rml";
        // The stream is a temporary, so the file is closed and complete before its path is
        // returned. The test's own head comes after the basic style and can override it.
        std::ofstream(path)
            << "<rml><head><style>body { display: block; left: 0; top: 0; width: 400px; height: 300px; "
               "font-family: Sans; font-size: 20px; } div { display: block; position: absolute; }</style>"
            << head << "</head><body>" << body << "</body></rml>";
        return path;
    }

    static Folio::Core::ElementDocument* documentOf(RML* page)
    {
        // The page's context is found by name, which is the page's address as a stream prints it.
        std::ostringstream name;
        name << static_cast<const void*>(page);
        return Folio::Core::GetContext(name.str().c_str())->GetDocument(0);
    }
    static Folio::Core::Element* find(RML* page, const char* id) { return documentOf(page)->GetElementById(id); }

    /// What is seen at a point of a page, as "rrggbb".
    std::string colourAt(RML* page, float x, float y)
    {
        // Callers measure y from the top of the page, the engine from the bottom: in a page 300
        // high, 20 becomes 280.
        const pelio2d::Vec2 point = page->toWorld({x, page->getContentSize().height - y});
        const pelio2d::ByteColour colour = host.colourAt(point.x, point.y);
        char text[7];
        std::snprintf(text, sizeof text, "%02x%02x%02x", colour.r, colour.g, colour.b);
        return text;
    }

    /// Into the output folder, to be looked at.
    void save(const std::string& name) { host.picture().save(BOOK_TEST_OUTPUT "/" + name + ".png", true); }

    pelio2d::Director& director = pelio2d::Director::shared();
    // Members end in reverse order, so the scene's reference is dropped while the host still
    // exists.
    desktop::HeadlessHost host;
    const pelio2d::Ref<pelio2d::Scene> scene = pelio2d::Scene::create();
    support::CapturedLog log;
};
