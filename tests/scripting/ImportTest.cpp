/*
 * Exercises an importer that turns paths under one folder into Python modules. The fixture puts it
 * on sys.meta_path with a reader that serves texts from a dictionary and records each request, so
 * tests can check both the modules and the paths tried. The last test leaves the reader out and
 * uses real files.
 */
#include "scripting/Scripts.h"

namespace {

/// An importer for "zupython" over a few texts, which notes what it is asked for.
class AssetImport : public Scripts {
protected:
    AssetImport()
    {
        // The reader returns None for an unknown path, which means that there is no such file,
        // while the empty string is a valid module without code.
        EXPECT_EQ(run(R"(
import assetimport, sys
asked = []
assets = {
    'zupython/story.py': 'title = "Lanterns"\ndef fail():\n    return nothing',
    'zupython/night/__init__.py': 'import stars\nfrom stars import count',
    'zupython/night/stars.py': 'count = 7',
    'zupython/empty.py': '',
    'zupython/broken.py': 'title = = 1',
    'zupython/failing.py': 'import story\nstory.fail()',
}
def read(path):
    asked.append(path)
    return assets.get(path)
importer = assetimport.AssetImport('zupython')
importer.set_reader(read)
sys.meta_path.append(importer)
)"),
                  "");
    }
    ~AssetImport() noexcept override
    {
        // Both lists belong to the interpreter, not the fixture. A module left in sys.modules
        // would satisfy the next import without asking the importer.
        run("sys.meta_path.remove(importer)\n"
            "for name in ['story', 'night', 'night.stars', 'empty']: sys.modules.pop(name, None)");
    }
};

TEST_F(AssetImport, RunsModulesAndPackages)
{
    EXPECT_EQ(run("import story, night, empty"), "");
    EXPECT_EQ(value("story.title, night.count"), "('Lanterns', 7)");
    EXPECT_EQ(value("story.__file__, night.__file__, night.__path__"),
              "('', 'zupython/night/__init__.py', 'zupython/night')");
    // A package is tried before a plain module, and the pair appears twice because finding and
    // loading each look for the file.
    EXPECT_EQ(value("asked[:4]"), "['zupython/story/__init__.py', 'zupython/story.py', "
                                  "'zupython/story/__init__.py', 'zupython/story.py']");
    // Python 2 looks for stars inside the package first, hence the path below night.
    EXPECT_EQ(value("'zupython/night/stars.py' in asked"), "True");
}

TEST_F(AssetImport, NamesTheFileAndLineOfAnError)
{
    EXPECT_EQ(run("import broken"), "SyntaxError: invalid syntax");
    EXPECT_EQ(run(R"(
import traceback
try:
    import failing
except NameError:
    last = traceback.extract_tb(sys.exc_info()[2])[-1]
)"),
              "");
    // The innermost frame must name the file and line where story failed, not the module that
    // called it.
    EXPECT_EQ(value("last[:3]"), "('zupython/story.py', 3, 'fail')");
    // A module that fails must not stay registered, or the next import would return it half run.
    EXPECT_EQ(value("'failing' in sys.modules"), "False");
}

TEST_F(AssetImport, AnswersForWhatIsLoadedAndMissing)
{
    EXPECT_EQ(value("importer.find_module('nowhere', None)"), "None");
    EXPECT_EQ(run("importer.load_module('nowhere')"), "RuntimeError: ImportError");
    // The importer answers only if its own folder is in the given path.
    EXPECT_EQ(value("[importer.find_module('story', path) is None for path in (['elsewhere', 'zupython'], ['a'], [])]"),
              "[False, True, False]");
    // Loading a module again returns the one already there, with its changes and without reading.
    EXPECT_EQ(run("import story\nstory.title = 'changed'\nasked[:] = []"), "");
    EXPECT_EQ(value("importer.load_module('story').title, asked"), "('changed', [])");
}

TEST_F(AssetImport, ReadsPlainFilesWithoutAReader)
{
    names["folder"] = BOOK_TEST_OUTPUT "/plain files";
    // The directory called folder.py must not be taken for a module. It is made once, as the
    // output folder may remain from an earlier run.
    EXPECT_EQ(run("import os\nos.path.isdir(folder) or os.makedirs(folder + '/folder.py')\n"
                  "open(folder + '/plain.py', 'w').write('answer = 42')\n"
                  "files = assetimport.AssetImport(folder)\nplain = files.load_module('plain')"),
              "");
    EXPECT_EQ(value("plain.answer, files.find_module('folder', None)"), "(42, None)");
}

} // namespace
