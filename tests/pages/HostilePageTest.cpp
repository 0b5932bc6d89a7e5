/*
 * Feeds pages and files with extreme or malformed content and checks that the program goes on,
 * with a warning or a Python error where one is due. The inputs are deep nesting, huge style
 * values, long text and script calls that could bring down the process. The tables pair an input
 * with a piece of the log, and the log is cleared before each row so that a row sees its own
 * messages.
 */
#include "PageFixture.h"
#include "platform/engine/scene/ParticleSystem.h"
#include "scripting/GILGuard.h"
#include "support/TempPackage.h"

#include <gmock/gmock.h>

namespace {

using HostilePage = PageFixture;
using testing::HasSubstr;

std::string repeated(const std::string& part, int count)
{
    std::string text;
    while (count--)
        text += part;
    return text;
}

TEST_F(HostilePage, EndsCleanlyAtEveryDepth)
{
    // Depths on both sides of several sizes are tried, and the page is removed again after each,
    // because taking down a deep tree has to work as well as building it.
    for (int depth : {47, 48, 55, 60, 70, 90, 100, 127}) {
        show("", repeated("<div>", depth) + repeated("</div>", depth));
        host.frames(1);
        scene->removeAllChildren();
        host.frames(1);
    }
    EXPECT_EQ(Folio::Core::GetNumContexts(), 0);
}

TEST_F(HostilePage, CannotStallTheBookWithHugeValues)
{
    const struct {
        std::string style, body, warning;
    } rows[] = {
        {"p { a-font-effect: outline; a-width: 32768px; font-charset: U+0041; }", "<p>A</p>", "limited to 20"},
        {"p { font-size: 5000px; font-charset: U+0041; }", "<p>A</p>", "font size 5000 is limited"},
        {"p { font-family: Nowhere; }", "<p>A</p>", "'Nowhere'"},
        {"p { float: left; width: 300px; height: 9px; margin-bottom: 1e39px; }", "<p/><p/><p/>", ""},
        {"p { display: block; width: 1e30px; height: 9px; opacity: 1e30; background: #f00; overflow: hidden; }", "<p/>",
         ""},
        {"", repeated("a& ", 50000) + ";", ""},
    };
    for (const auto& row : rows) {
        log.clear();
        show(row.style, row.body);
        host.frames(1);
        // Every text contains the empty string, so rows without a warning only have to get this
        // far.
        EXPECT_THAT(log.text(), HasSubstr(row.warning)) << row.style;
        scene->removeAllChildren();
    }
    // The file is nothing but 300000 opening brackets, which a parser that calls itself for each
    // level would answer with a stack overflow. It must give null instead.
    EXPECT_EQ(
        pelio2d::ParticleSystem::create(support::writeFile(BOOK_TEST_OUTPUT "/deep.json", std::string(300000, '['))),
        nullptr);
}

TEST_F(HostilePage, GetsErrorsForScriptsThatWouldEndTheProgram)
{
    // The order of the rows matters, although each has its own page: names put into the main
    // module by one row are used by later ones, when their page is gone. The division by -1 would
    // give 2147483648, one more than a 32-bit integer holds. The late lambda still finds its
    // function, but its document reads None.
    const std::pair<const char*, const char*> rows[] = {
        {"find('host').SetNode(node)", "cannot show itself"},
        {"find('host').SetNode(node.getParent())", "cannot show itself"},
        {"_foliocore.Vector2i(-2**31, 0) / -1", "OverflowError"},
        {"find('host').SetAttribute('time', 1798290000000)", "ArgumentError"},
        {"kavo.log(u'\\N{DIGIT ONE}晚安'.encode('utf-8'))", "1晚安"},
        {"__main__.kept = node", ""},
        {"__main__.kept.getPositionX()", "ArgumentError"},
        {"__main__.late = lambda: kavo.log('%s %s', find.__name__, document)", ""},
        {"__main__.late()", "find None"},
        {"del __main__.kept, __main__.late", ""},
        {"find('film').AddEventListener('everyframe', lambda: (node.update(0), find('film').SetAttribute('src', '')))",
         ""},
    };
    for (const auto& [code, logged] : rows) {
        log.clear();
        RML* page = open(std::string("<script>\n# coding: utf-8\nimport __main__, _foliocore, kavo\n"
                                     "def find(id): return document.GetElementById(id)\ndef go(): ") +
                             code + "\ndocument.AddEventListener('go', go)\n</script>",
                         "<pelio id='host'/><dud id='film' src='proof.dud' playing='1'/>");
        host.frames(1);
        page->sendEvent("go");
        // Several frames let the playing film call its handler, which updates the node and takes
        // away the film's source from within.
        host.frames(10);
        EXPECT_THAT(log.text(), HasSubstr(logged)) << code;
        scene->removeAllChildren();
        host.frames(1);
    }
}

} // namespace
