/*
 * Gives the running test a folder of its own and makes the platform read and write there. The
 * folder is named after the test, so a TempPackage can be built only while one runs. What an
 * earlier run left is cleared at the start.
 */
#include "support/TempPackage.h"

#include "platform/package/Files.h"
#include "platform/package/Package.h"
#include "platform/package/UserDefaults.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace support {

namespace fs = std::filesystem;

std::string testName()
{
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    std::string name = std::string(test.test_suite_name()) + "." + test.name();
    // Parameterized tests have slashes in their names: "Sizes/Page.draws/0" becomes
    // "Sizes-Page.draws-0", one folder instead of three levels.
    std::replace(name.begin(), name.end(), '/', '-');
    return name;
}

std::string writeFile(const std::string& path, const std::string& bytes)
{
    // A bare file name has an empty parent path; made absolute, it has the current folder.
    fs::create_directories(fs::absolute(path).parent_path());
    std::ofstream(path, std::ios::binary) << bytes;
    return path;
}

std::string readFile(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TempPackage::TempPackage(const std::string& outputFolder) : folder(outputFolder + "/" + testName())
{
    fs::remove_all(folder);
    fs::create_directories(package);
    fs::create_directories(writable);
    pelio2d::Package::setFolder(package);
    pelio2d::Files::setWritableFolder(writable);
    pelio2d::Files::setSearchPaths({});
    pelio2d::UserDefaults::reload();
}

std::string TempPackage::put(const std::string& name, const std::string& bytes) const
{
    // Writing through a link would change the other package.
    remove(name);
    return writeFile(package + name, bytes);
}

void TempPackage::linkFrom(const std::string& otherPackage) const
{
    // The iterator yields a folder before its contents, so a link finds its folder already made.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(otherPackage)) {
        const fs::path link = package / entry.path().lexically_relative(otherPackage);
        if (entry.is_directory())
            fs::create_directories(link);
        else
            fs::create_symlink(entry.path(), link);
    }
}

void TempPackage::remove(const std::string& name) const
{
    // Deletes a link and not the file it leads to, and accepts a name that does not exist.
    fs::remove_all(package + name);
}

} // namespace support
