/*
 * Tests the services around the host: joining paths, logging, assertions and the counting of
 * references. Where a LogKeeper lives on the stack, messages land in its list, and Take() compares
 * and empties it in one go.
 */
#include "document/Host.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace Folio::Core;

namespace {

TEST(SystemInterface, JoinsPathsAsSeenFromTheDocument)
{
    // A leading slash starts from the top and is dropped, while other paths start from the
    // document's folder. Backslashes become slashes, except in a path with a drive, which comes
    // back untouched. A colon behind a folder, as in "images/12:30.png", makes neither a drive nor
    // a scheme.
    const struct {
        const char* document;
        const char* path;
        const char* joined;
    } cases[] = {
        {"rml/page1.rml", "/images/a.png", "images/a.png"},
        {"rml/page1.rml", "a.png", "rml/a.png"},
        {"book/rml/page1.rml", "../images/a.png", "book/images/a.png"},
        {"C:\\book\\page1.rml", "images\\a.png", "C:/book/images/a.png"},
        {"rml/page1.rml", "D:\\a.png", "D:\\a.png"},
        {"rml/page1.rml", "http://host/a.png", "http://host/a.png"},
        {"page1.rml", "a.png", "a.png"},
        {"rml/page1.rml", "images/12:30.png", "rml/images/12:30.png"},
    };
    LogKeeper host;
    for (const auto& [document, path, joined] : cases) {
        String result;
        host.JoinPath(result, document, path);
        EXPECT_EQ(result, joined);
    }
}

TEST(Log, CutsLongMessagesAndNamesTheLine)
{
    LogKeeper host;
    Log::Message(Log::Info, "%s", String(2000, 'x').CString());
    Log::ParseError("a.rcss", 12, "No %s", "brace");
    // With -1 for the line, only the file's name stands before the text.
    Log::ParseError("a.rcss", -1, "Gone");
    EXPECT_EQ(host.Take(), (std::vector<std::string>{std::string(1021, 'x'), "a.rcss:12: No brace", "a.rcss: Gone"}));
}

TEST(Log, IsSilentWithoutAHost)
{
    Log::Message(Log::Error, "nobody hears this");
    EXPECT_EQ(Clock::GetElapsedTime(), 0);
    EXPECT_TRUE(Assert("nobody stops this", __FILE__, __LINE__));
}

TEST(Assert, StopsTheProgramWhenTheHostSaysSo)
{
    // The block runs in a process of its own, so the host installed there leaves this one alone.
    EXPECT_DEATH(
        {
            LogKeeper host;
            host.answer = false;
            FOLIO_ERROR;
        },
        "");
}

struct Counted : ReferenceCountable {
    using ReferenceCountable::ReferenceCountable;
    void OnReferenceActivate() override { ++activated; }
    void OnReferenceDeactivate() override { ++deactivated; }
    int activated = 0;
    int deactivated = 0;
};

TEST(ReferenceCountable, TellsTheFirstAndTheLastHolder)
{
    // Starting from zero, only the first of the two added references activates, and only the last
    // one removed deactivates.
    Counted lent(0);
    lent.AddReference();
    lent.AddReference();
    lent.RemoveReference();
    EXPECT_EQ(lent.activated, 1);
    EXPECT_EQ(lent.deactivated, 0);
    lent.RemoveReference();
    EXPECT_EQ(lent.deactivated, 1);

    LogKeeper host;
    // Counts are not copied: the new object starts with 1 although its model has 0, and assignment
    // leaves the 0 of its target.
    Counted copy = lent;
    EXPECT_EQ(copy.GetReferenceCount(), 1);
    lent = copy;
    EXPECT_EQ(lent.GetReferenceCount(), 0);
    // Needed before the scope ends, because an object that is still held throws when it is
    // destroyed.
    copy.RemoveReference();
    EXPECT_EQ(host.Take(),
              std::vector<std::string>{"Attempting to copy a reference counted object. This is not advisable."});
}

TEST(ReferenceCountable, RefusesToDieWhileItIsHeld)
{
    EXPECT_THROW({ Counted held(1); }, std::runtime_error);

    struct Failing : ReferenceCountable {
        // The base is destroyed while this exception is on its way. A second one thrown then would
        // end the program, so the base has to keep quiet although its count is 1.
        Failing() : ReferenceCountable(1) { throw std::logic_error("constructor"); }
    };
    EXPECT_THROW(Failing(), std::logic_error);
}

} // namespace
