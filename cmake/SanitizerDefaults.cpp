// Linked into every program of a sanitizer build. ASAN_OPTIONS, LSAN_OPTIONS and TSAN_OPTIONS override it.

extern "C" {

// With the interception, the leak checker misreads the thread-local storage of libraries that are loaded late, such as
// the JVM, and crashes.
const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

const char* __ubsan_default_options()
{
    return "print_stacktrace=1";
}

const char* __lsan_default_options()
{
    return "print_suppressions=0";
}

// CPython keeps its small objects in memory that the leak checker doesn't scan, so what they point to looks lost. Only
// its allocating functions are named, not the library: a leak of ours is found also when a script made the call.
const char* __lsan_default_suppressions()
{
    return "leak:PyObject_Malloc\n"
           "leak:PyObject_Realloc\n"
           "leak:_PyObject_GC_Malloc\n"
           "leak:_PyObject_GC_Resize\n"
           "leak:PyType_GenericAlloc\n"
           "leak:PyString_From\n"
           "leak:_PyString_Resize\n"
           "leak:PyList_New\n"
           "leak:list_resize\n"
           "leak:dictresize\n"
           "leak:set_table_resize\n"
           "leak:_PyUnicode_New\n"
           "leak:unicode_resize\n"
           "leak:PyThread_allocate_lock\n"
           // Classes and functions of script modules live as long as the process.
           "leak:boost::python::objects::py_function::py_function\n"
           "leak:boost::python::objects::function_object\n"
           // The JVM is never shut down, and keeps its JAR files open with zlib.
           "leak:libjvm.so\n"
           "leak:Java_java_util_zip_Inflater\n"
           "leak:libz.so\n";
}

// The updater's tests fork beside the file writer's thread, and the child starts threads, at which the sanitizer would
// end it. It looks for no races in such a child, but the parent runs the same code.
const char* __tsan_default_options()
{
    return "die_after_fork=0";
}

// The GL driver is not built with the thread sanitizer, which therefore doesn't see how its threads synchronise.
const char* __tsan_default_suppressions()
{
    return "called_from_lib:swrast_dri.so\nrace:swrast_dri.so\nmutex:swrast_dri.so\n";
}
}
