/*
 * Registers the value types, logging and key names that scripts use, in two functions that the
 * module calls while it is imported. Vectors, colours and URLs are pickled as text through
 * PickleTypeConverter. Their arithmetic goes to the C++ operators, except for integer division,
 * where Divide raises Python exceptions for the cases that C++ leaves undefined. Key names take
 * their numbers from their place in one long string.
 */
#include "scripting/document/PythonInterfaces.h"

#include "document/elements/Input.h"
#include "document/values/Log.h"
#include "document/values/ScriptInterface.h"
#include "scripting/document/DictionaryInterface.h"
#include "scripting/document/PickleTypeConverter.h"
#include "scripting/document/VectorInterface.h"

#include <boost/python/def.hpp>
#include <boost/python/enum.hpp>
#include <boost/python/operators.hpp>

#include <algorithm>
#include <limits>
#include <sstream>

namespace python = boost::python;

namespace Folio::Core::Python {
namespace {

// The text goes in as an argument and not as the format, so the "%" in "50% done" is printed as it
// stands.
void WriteLog(Log::Type type, const String& text)
{
    Log::Message(type, "%s", text.CString());
}

Vector2i Divide(const Vector2i& vector, int divisor)
{
    if (divisor == 0)
        Throw(PyExc_ZeroDivisionError, "integer division or modulo by zero");
    // The smallest int has no positive counterpart: with 32 bits, -2147483648 / -1 would be
    // 2147483648, one more than fits. No int is smaller, so the minimum of the pair finds it in
    // either component: (5, -2147483648) raises, while (5, -7) has the minimum -7 and is divided.
    if (divisor == -1 && std::min(vector.x, vector.y) == std::numeric_limits<int>::min())
        Throw(PyExc_OverflowError, "integer division result too large");
    return vector / divisor;
}

void RegisterVectors()
{
    using python::self;
    // Giving class_ no init leaves a constructor without arguments, which unpickling needs before
    // it can set the state.
    python::class_<Vector2f>("Vector2f")
        .def(python::init<float, float>())
        .def_readwrite("x", &Vector2f::x)
        .def_readwrite("y", &Vector2f::y)
        .def(self * float())
        .def(self / float())
        .def(self + self)
        .def(self - self)
        .def(self == self)
        .def(self != self)
        .def("DotProduct", &Vector2f::DotProduct)
        .def("Normalise", &Vector2f::Normalise)
        .def("Rotate", &Vector2f::Rotate)
        .add_property("magnitude", &Vector2f::Magnitude)
        .def_pickle(PickleTypeConverter<Vector2f>());
    // Division is defined by name, as the "__div__" behind "/" in Python 2, so that it reaches
    // Divide; "self / int()" would call the operator without the tests.
    python::class_<Vector2i>("Vector2i")
        .def(python::init<int, int>())
        .def_readwrite("x", &Vector2i::x)
        .def_readwrite("y", &Vector2i::y)
        .def(self * int())
        .def("__div__", &Divide)
        .def(self + self)
        .def(self - self)
        .def(self == self)
        .def(self != self)
        .def_pickle(PickleTypeConverter<Vector2i>());
}

void RegisterColours()
{
    using python::self;
    python::class_<Colourf>("Colourf")
        .def(python::init<float, float, float, float>())
        .def_readwrite("red", &Colourf::red)
        .def_readwrite("green", &Colourf::green)
        .def_readwrite("blue", &Colourf::blue)
        .def_readwrite("alpha", &Colourf::alpha)
        .def(self == self)
        .def_pickle(PickleTypeConverter<Colourf>());
    python::class_<Colourb>("Colourb")
        .def(python::init<byte, byte, byte, byte>())
        .def_readwrite("red", &Colourb::red)
        .def_readwrite("green", &Colourb::green)
        .def_readwrite("blue", &Colourb::blue)
        .def_readwrite("alpha", &Colourb::alpha)
        .def(self == self)
        .def(self + self)
        .def(self *= float())
        .def(self * float())
        .def_pickle(PickleTypeConverter<Colourb>());
}

// In the engine's order. Scripts reach the digits through getattr.
const char* const key_names =
    "UNKNOWN SPACE 0 1 2 3 4 5 6 7 8 9 A B C D E F G H I J K L M N O P Q R S T U V W X Y Z "
    "OEM_1 OEM_PLUS OEM_COMMA OEM_MINUS OEM_PERIOD OEM_2 OEM_3 OEM_4 OEM_5 OEM_6 OEM_7 OEM_8 OEM_102 "
    "NUMPAD0 NUMPAD1 NUMPAD2 NUMPAD3 NUMPAD4 NUMPAD5 NUMPAD6 NUMPAD7 NUMPAD8 NUMPAD9 NUMPADENTER "
    "MULTIPLY ADD SEPARATOR SUBTRACT DECIMAL DIVIDE OEM_NEC_EQUAL "
    "BACK TAB CLEAR RETURN PAUSE CAPITAL KANA HANGUL JUNJA FINAL HANJA KANJI ESCAPE CONVERT NONCONVERT ACCEPT "
    "MODECHANGE PRIOR NEXT END HOME LEFT UP RIGHT DOWN SELECT PRINT EXECUTE SNAPSHOT INSERT DELETE HELP LWIN RWIN "
    "APPS POWER SLEEP WAKE "
    "F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12 F13 F14 F15 F16 F17 F18 F19 F20 F21 F22 F23 F24 "
    "NUMLOCK SCROLL OEM_FJ_JISHO OEM_FJ_MASSHOU OEM_FJ_TOUROKU OEM_FJ_LOYA OEM_FJ_ROYA "
    "LSHIFT RSHIFT LCONTROL RCONTROL LMENU RMENU "
    "BROWSER_BACK BROWSER_FORWARD BROWSER_REFRESH BROWSER_STOP BROWSER_SEARCH BROWSER_FAVORITES BROWSER_HOME "
    "VOLUME_MUTE VOLUME_DOWN VOLUME_UP MEDIA_NEXT_TRACK MEDIA_PREV_TRACK MEDIA_STOP MEDIA_PLAY_PAUSE "
    "LAUNCH_MAIL LAUNCH_MEDIA_SELECT LAUNCH_APP1 LAUNCH_APP2 "
    "OEM_AX ICO_HELP ICO_00 PROCESSKEY ICO_CLEAR ATTN CRSEL EXSEL EREOF PLAY ZOOM PA1 OEM_CLEAR";

} // namespace

void RegisterPythonInterfaces()
{
    // Scripts can be handed one but cannot make one, and noncopyable keeps Boost.Python from
    // needing a copy constructor.
    python::class_<ScriptInterface, boost::noncopyable>("ScriptInterface", python::no_init);
    VectorInterface<String, const String&>("StringList");
    RegisterVectors();
    RegisterColours();
    python::class_<URL>("URL").def(python::init<String>()).def_pickle(PickleTypeConverter<URL>());
    python::def("Log", &WriteLog);
    python::enum_<Log::Type>("logtype")
        .value("always", Log::Always)
        .value("error", Log::Error)
        .value("warning", Log::Warning)
        .value("info", Log::Info)
        .value("debug", Log::Debug);
    DictionaryInterface();
}

void RegisterKeyIdentifiers()
{
    python::enum_<Input::KeyIdentifier> identifiers("key_identifier");
    std::istringstream names(key_names);
    std::string name;
    // The position in key_names is the value: UNKNOWN is 0, SPACE is 1, the digit 0 is 2 and A is
    // 12. A name added, dropped or moved shifts those after it, so the list must match the enum
    // without gaps. The literals are joined as they stand, so each but the last ends in a space to
    // keep names apart.
    for (int key = 0; names >> name; ++key)
        identifiers.value(name.c_str(), Input::KeyIdentifier(key));
}

} // namespace Folio::Core::Python
