/// For the sanitizer: the interpreter gives back little at its end, and what joins it to documents lives as long as the
/// process.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libpython2.7\nleak:libboost_python27\nleak:FolioGlue::instance\n";
}
