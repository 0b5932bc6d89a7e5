/*
 * Plays the captions of a file one after another as a chain of actions on the target node.
 * Entering the scene reads all entries and starts the first. Each entry runs a sequence that shows
 * its label, waits, removes it and calls `returnNewValue` for the next, until `nextEntry` reaches
 * the end. The target is held weakly, so it is locked before each use.
 */
#include "screens/framework/Subtitle.h"

#include "core/Utilities.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/Theme.h"

#include <sstream>

namespace zu {

using namespace pelio2d;

namespace {

/// The runs of lines between empty ones.
std::vector<std::vector<std::string>> paragraphsOf(const std::string& text)
{
    std::vector<std::vector<std::string>> paragraphs;
    std::istringstream lines(text);
    bool continues = false;
    // `continues` is updated after `continue` too, so any number of empty lines ends a paragraph
    // just once. It starts false, which makes the first line with text open a paragraph before
    // `back` is used.
    for (std::string line; std::getline(lines, line); continues = !line.empty()) {
        // `getline` splits at the line feed only. With Windows line ends, an empty line would
        // otherwise still hold a carriage return and separate nothing.
        if (!line.empty() && line.back() == '\r')
            line.pop_back();
        if (line.empty())
            continue;
        if (!continues)
            paragraphs.emplace_back();
        paragraphs.back().push_back(line);
    }
    return paragraphs;
}

} // namespace

subtitle* subtitle::create(const std::string& file, Node* target)
{
    auto* layer = pooled(new subtitle);
    layer->file = file;
    layer->target = target;
    return layer->init() ? layer : nullptr;
}

void subtitle::onEnter()
{
    ColourLayer::onEnter();
    FileReader();
}

void subtitle::onExit()
{
    ColourLayer::onExit();
    // Ends the running sequence first, so that it cannot show another caption after the label is
    // removed.
    if (const Ref<Node> node = target.lock())
        node->stopActions();
    remLabel();
}

void subtitle::FileReader()
{
    entries.clear();
    nextEntry = 0;
    for (const std::vector<std::string>& lines : paragraphsOf(Files::text(file))) {
        // A paragraph has at least one line, so `lines[0]` is there to be logged. Lines after the
        // third are ignored.
        if (lines.size() < 3) {
            logWarning("The entry \"%s\" of the captions %s has no text", lines[0].c_str(), file.c_str());
            continue;
        }
        getValueTime(lines[1], entries.emplace_back());
        entries.back().text = lines[2];
    }
    if (entries.empty())
        logWarning("The captions %s are missing or empty", file.c_str());
    logLine("konec nacitani souboru!");
    for (size_t i = 0; i < entries.size(); i++) {
        logLine("timeOUt: %f, %f, %i", entries[i].start, entries[i].end, int(i));
        logLine("sub: %s", entries[i].text.c_str());
    }
    returnNewValue();
}

void subtitle::getValueTime(const std::string& line, Entry& entry) const
{
    // Numbers that cannot be read stay 0. The line "00:00:01,500 --> 00:00:04,250" gives 1.5 and
    // 4.25 seconds.
    float from[4]{}, to[4]{};
    if (std::sscanf(line.c_str(), "%f : %f : %f , %f --> %f : %f : %f , %f", from, from + 1, from + 2, from + 3, to,
                    to + 1, to + 2, to + 3) != 8)
        logWarning("The time line \"%s\" of the captions %s is incomplete", line.c_str(), file.c_str());
    const auto seconds = [](const float* time) { return time[0] * 3600 + time[1] * 60 + time[2] + time[3] / 1000; };
    entry.start = seconds(from);
    entry.end = seconds(to);
}

void subtitle::returnNewValue()
{
    if (nextEntry >= entries.size())
        return;
    const Entry& entry = entries[nextEntry];
    logLine("ININ: %f, %f, %i", entry.start, entry.end, int(nextEntry));
    logLine("sub: %s", entry.text.c_str());
    timeVisit(entry.text, entry.start, entry.end);
}

void subtitle::timeVisit(const std::string& text, float start, float end)
{
    // Raised before the sequence runs, so that the `returnNewValue` at its end finds the following
    // entry.
    nextEntry++;
    // From 1.5 to 4.25 the caption stays for 2 seconds, and one shorter than a second gets no
    // waiting time. An end before the start counts by its distance, and a length that is not
    // finite becomes 0.
    const float seconds = std::isfinite(end - start) ? std::abs(std::trunc(end - start)) : 0;
    // The functions use this layer but run on the target, whose life is not tied to it, so each
    // one is wrapped.
    const auto call = [this](auto function) { return CallFunc::create(whileAlive(this, function)); };
    if (const Ref<Node> node = target.lock())
        node->runAction(
            Sequence::create({Delay::create(0.1f), call([this, text] { visitLabel(text); }), Delay::create(seconds),
                              call([this] { remLabel(); }), call([this] { returnNewValue(); })}));
}

void subtitle::visitLabel(const std::string& text)
{
    const Ref<Node> node = target.lock();
    label = TextLabel::create(text, getFont(fonts::displayRegular), 28, {}, HorizontalAlignment::Centre);
    if (!node || !label)
        return;
    const Rect visible = Director::shared().visibleArea();
    // The height follows from the label: one 34 points high is placed 68 points above the lower
    // edge.
    place(*node, label.get(), {visible.getMidX(), visible.getMinY() + 2 * label->getContentSize().height}, 100);
}

void subtitle::remLabel()
{
    // Emptying the member first makes a repeated call harmless, as when the layer leaves after the
    // sequence has removed the caption.
    if (const Ref<Node> shown = std::exchange(label, nullptr))
        shown->removeFromParent();
}

} // namespace zu
