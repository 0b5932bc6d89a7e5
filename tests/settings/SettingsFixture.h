#pragma once

#include "core/Translator.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/package/UserDefaults.h"
#include "screens/settings/Settings.h"
#include "support/BookFixture.h"

constexpr support::Device smallPhone{"phone", 640, 360, 160};

class SettingsFixture : public support::BookFixture {
protected:
    /// On the label with the translation of this key.
    void tapText(const std::string& key) { tap(zu::tr[key].getText()); }

    void passGate()
    {
        const pelio2d::Node* picture = desktop::findNode("gate-picture-1");
        ASSERT_TRUE(picture);
        hold(desktop::centreOf(*picture), 1.3);
    }

    void openSettings()
    {
        zu::Settings::create()->open();
        frames(1);
        passGate();
    }

    /// In two moves. The finger rests before it lifts, so nothing is flung.
    void drag(const pelio2d::Vec2& from, const pelio2d::Vec2& way)
    {
        touch(pelio2d::TouchPhase::Began, from);
        touch(pelio2d::TouchPhase::Moved, from + way * 0.5f);
        touch(pelio2d::TouchPhase::Moved, from + way);
        seconds(0.2);
        touch(pelio2d::TouchPhase::Ended, from + way);
        frames(1);
    }
};
