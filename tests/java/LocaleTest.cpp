/*
 * Starts Java under a German locale compiled into the test folder, then checks that C++ still
 * prints 2.5 with a point, not a comma.
 */
#include "platform/java/Java.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cstdlib>

#ifdef BOOK_DEVICE_JAR
TEST(JavaLocale, NumbersKeepTheirPointUnderAGermanEnvironment)
{
    ASSERT_EQ(std::system("localedef -i de_DE -f UTF-8 '" BOOK_TEST_OUTPUT "/de_DE.UTF-8'"), 0);
    setenv("LOCPATH", BOOK_TEST_OUTPUT, 1);
    setenv("LC_ALL", "de_DE.UTF-8", 1);
    ASSERT_TRUE(pelio2d::Java::start(BOOK_DEVICE_JAR, {{"book.folder", BOOK_TEST_OUTPUT}}));
    EXPECT_EQ(std::to_string(2.5), "2.500000");
}
#endif
