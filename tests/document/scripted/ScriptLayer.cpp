#include "document/elements/Core.h"
#include "scripting/GILGuard.h"
#include "scripting/Modules.h"
#include "scripting/document/Module.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

/// Installs the script layer for every test: the engine forgets its plug-ins when it shuts down.
class ScriptLayer : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override
    {
        lock.emplace();
        init_foliocore();
        if (PyErr_Occurred())
            PyErr_Print();
    }
    void OnTestStart(const testing::TestInfo&) override
    {
        Folio::Core::RegisterPlugin(&Folio::Core::Python::Module::Shared());
    }
    void OnTestProgramEnd(const testing::UnitTest&) override { lock.reset(); }

    std::optional<GILGuard> lock;
};

const bool installed = (testing::UnitTest::GetInstance()->listeners().Append(new ScriptLayer), true);

} // namespace
