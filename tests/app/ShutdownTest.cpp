/*
 * Starts the book in English and then in Arabic within one process, shuts it down each time after
 * a sound and a scene change, and expects no failure in the log.
 */
#include "screens/book/MenuScene.h"
#include "sound/SoundsController.h"
#include "support/BookFixture.h"

using Shutdown = support::BookFixture;

TEST_F(Shutdown, leavesTheBookReadyToStartAgain)
{
    for (const char* language : {"en", "ar"}) {
        start(language, support::phone);
        zu::SoundsController::shared()->playEffect("sounds/sfx/wind.ogg", true);
        seconds(0.2);
        EXPECT_EQ(zu::Shared::getLang(), language);
        director.replaceScene(MenuScene::scene());
        frames(1);
        zu::shutDown();
    }
    stop();
    EXPECT_THAT(log.failures(), testing::IsEmpty());
}
