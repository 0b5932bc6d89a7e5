#pragma once

#include <string>

namespace zu {

/// A family's e-mail address and password.
///
/// The device keeps one across restarts, encrypted. The book runs on a copy of it in memory, and a difference between
/// the two means that the account has changed.
struct Login {
    std::string email, password;

    static Login saved();
    /// The saved one until a copy has been set.
    static Login inMemory();
    /// Sets the copy too.
    void save() const;
    void copyToMemory() const;

    bool isComplete() const { return !email.empty() && !password.empty(); }
    bool operator==(const Login& other) const { return email == other.email && password == other.password; }
    bool operator!=(const Login& other) const { return !(*this == other); }
};

/// Sets the analytics dimension that tells registered users from others.
void reportRegistered(bool registered);

} // namespace zu
