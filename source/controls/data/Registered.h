#pragma once

#include "document/values/String.h"

#include <cinttypes>
#include <map>
#include <memory>

namespace Folio::Controls {

/// Base of objects that documents find by name, in one process-wide registry for each class T.
///
/// The registry owns nothing. Scripts own these objects and may drop them at any time, so whoever calls scripts while
/// it uses one keeps a weak pointer to it.
template <typename T>
class Registered {
public:
    Registered(const Registered&) = delete;
    Registered& operator=(const Registered&) = delete;

    /// Expires when the object is destroyed. Locking it does not keep the object alive.
    std::weak_ptr<T> Watch() const { return self; }
    /// Expired when nothing has the name.
    static std::weak_ptr<T> Watch(const Core::String& name)
    {
        const auto entry = GetRegistry().find(name);
        return entry == GetRegistry().end() ? std::weak_ptr<T>() : entry->second->Watch();
    }

protected:
    /// Replaces an earlier object of the name. An empty name stands for the object's address in hexadecimal.
    Registered(T* object, const Core::String& given_name) : name(given_name), self(object, [](T*) {})
    {
        if (name.Empty())
            name.FormatString(64, "%" PRIxPTR, reinterpret_cast<uintptr_t>(object));
        GetRegistry()[name] = this;
    }
    ~Registered() { Unregister(); }

    void Unregister()
    {
        self.reset();
        if (const auto entry = GetRegistry().find(name); entry != GetRegistry().end() && entry->second == this)
            GetRegistry().erase(entry);
    }

    Core::String name;

private:
    /// Never destroyed: scripts may keep their objects until the process ends.
    static std::map<Core::String, Registered*>& GetRegistry()
    {
        static auto& registry = *new std::map<Core::String, Registered*>;
        return registry;
    }

    std::shared_ptr<T> self;
};

} // namespace Folio::Controls
