#pragma once

#include "platform/engine/widgets/MenuItem.h"

#include <string>

namespace pelio2d {

/// An item with a look for each state. Any node is a look; it becomes a child and fills the item. Where the
/// pressed or disabled look is missing, the normal one shows.
class SpriteMenuItem : public MenuItem {
public:
    static SpriteMenuItem* create(Node* normal, Node* selected, Node* disabled, Action action);
    /// One node may be given twice.
    virtual bool initWithSprites(Node* normal, Node* selected, Node* disabled, Action action);

    /// Null removes. The item is as large as its normal image.
    virtual void setNormalImage(Node* image);
    virtual void setSelectedImage(Node* image);
    virtual void setDisabledImage(Node* image);
    Node* disabledImage() const { return disabled; }

    void selected() override;
    void unselected() override;
    void setEnabled(bool on) override;

protected:
    /// Shows the image that the state asks for, and hides the others.
    virtual void updateImages();

private:
    void exchange(Ref<Node>& place, Node* image);

    Ref<Node> normal, pressed, disabled;
};

/// The same from picture files. An empty name is no image.
class ImageMenuItem : public SpriteMenuItem {
public:
    /// Null when a named picture is missing.
    static ImageMenuItem* create(const std::string& normal, const std::string& selected, const std::string& disabled,
                                 Action action);
    virtual bool initWithImages(const std::string& normal, const std::string& selected, const std::string& disabled,
                                Action action);
};

} // namespace pelio2d
