#pragma once

#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/Factory.h"
#include "document/style/ElementStyle.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamMemory.h"

#include <benchmark/benchmark.h>

#include <string>

// The page that all measurements of documents share: entries of ten elements each, of which half are texts.

namespace Folio::Core {

inline std::string WritePage(long entries, const std::string& more_style = "")
{
    std::string page = "<rml><head><style>" + more_style +
                       ".entry { display: block; padding: 4px; margin: 2px; border-width: 1px; border-color: #888; "
                       "width: 600px; }"
                       ".entry .text { color: #333; font-size: 16px; }"
                       ".side { display: block; float: right; width: 80px; height: 20px; background: #eee; }"
                       ".entry:hover .text { color: red; }"
                       ".odd { background: #fafafa; }"
                       "</style></head><body>";
    for (long entry = 0; entry < entries; ++entry)
        page += std::string("<div class=\"entry ") + (entry % 2 ? "odd" : "even") +
                "\"><div class=\"side\"></div><span class=\"text\">The lantern number " + std::to_string(entry) +
                " swings in the evening wind and tells a story to the moon.</span> <b>and</b> <i>more</i></div>";
    return page + "</body></rml>";
}

inline long CountElements(const Element* element)
{
    long count = 1;
    for (int index = 0; index < element->GetNumChildren(true); ++index)
        count += CountElements(element->GetChild(index));
    return count;
}

class Page : public benchmark::Fixture {
public:
    ~Page() noexcept override {}

    void SetUp(const benchmark::State& state) override
    {
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        context = CreateContext("page", Vector2i(800, 600));
        text = WritePage(state.range(0));
    }

    void TearDown(const benchmark::State&) override
    {
        context->RemoveReference();
        Shutdown();
        SetRenderInterface(nullptr);
        SetSystemInterface(nullptr);
    }

protected:
    /// Every element knows its style afterwards; nothing is laid out.
    ElementDocument* LoadAndStyle()
    {
        const SharedReference<StreamMemory> stream(new StreamMemory(text.data(), text.size()));
        ElementDocument* document = Factory::InstanceDocumentStream(context, stream.Get());
        document->LockLayout(true);
        context->GetRootElement()->AppendChild(document);
        document->GetStyle()->UpdateDefinition();
        return document;
    }

    void Unload(ElementDocument* document)
    {
        document->RemoveReference();
        context->UnloadDocument(document);
        context->Update();
    }

    Context* context = nullptr;

private:
    StillHost host;
    BlankScreen screen;
    std::string text;
};

} // namespace Folio::Core
