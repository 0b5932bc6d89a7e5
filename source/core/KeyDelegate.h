#pragma once

namespace zu {

/// Receives keys, once it was added to the `KeyController`. Often a second base beside an engine class.
class KeyDelegate {
public:
    virtual ~KeyDelegate() = default;

    void setKeypadPriority(int priority) { keypadPriority = priority; }
    int getKeypadPriority() const { return keypadPriority; }
    void setKeyEnabled(bool enabled) { keyEnabled = enabled; }
    bool getKeyEnabled() const { return keyEnabled; }

    /// True: handled, nobody else is asked. The code `exitKey` ends the application.
    virtual bool keyPressed(int code);
    static constexpr int exitKey = -6;

    static bool Compare(const KeyDelegate* one, const KeyDelegate* other)
    {
        return one->keypadPriority < other->keypadPriority;
    }

private:
    int keypadPriority = 0;
    bool keyEnabled = false;
};

} // namespace zu
