/*
 * Builds menu items that swap between up to three child nodes according to their state. The public
 * setters hand their node to exchange, which keeps the children in step with the three references
 * and ends in updateImages. Changes of the pressed or enabled state run the base class first and
 * then updateImages, since that reads the state back. The variant for files only turns names into
 * sprites and goes on through the same init.
 */
#include "platform/engine/widgets/SpriteMenuItem.h"

#include "platform/engine/scene/Sprite.h"

namespace pelio2d {

SpriteMenuItem* SpriteMenuItem::create(Node* normal, Node* selected, Node* disabled, Action action)
{
    auto* item = pooled(new SpriteMenuItem);
    return item->initWithSprites(normal, selected, disabled, std::move(action)) ? item : nullptr;
}

bool SpriteMenuItem::initWithSprites(Node* normal, Node* selected, Node* disabled, Action action)
{
    if (!initWithAction(std::move(action)))
        return false;
    setNormalImage(normal);
    setSelectedImage(selected);
    setDisabledImage(disabled);
    return true;
}

void SpriteMenuItem::setNormalImage(Node* image)
{
    exchange(normal, image);
    // A null image leaves the content size as it was.
    if (image)
        setContentSize(image->getContentSize());
}

void SpriteMenuItem::setSelectedImage(Node* image)
{
    exchange(pressed, image);
}

void SpriteMenuItem::setDisabledImage(Node* image)
{
    exchange(disabled, image);
}

void SpriteMenuItem::exchange(Ref<Node>& place, Node* image)
{
    // The reference keeps the old node alive until the end, so it can still be compared and
    // removed.
    const Ref<Node> old = std::exchange(place, image);
    // The place already holds the new node here. The old one stays a child if another state still
    // uses it, or if the same node was set again.
    if (old && old != normal && old != pressed && old != disabled)
        removeChild(old);
    // A node given for a second state is a child already and must not be added twice.
    if (image && image->getParent() != this) {
        image->setAnchorPoint({0, 0});
        addChild(image);
    }
    updateImages();
}

void SpriteMenuItem::selected()
{
    MenuItem::selected();
    updateImages();
}

void SpriteMenuItem::unselected()
{
    MenuItem::unselected();
    updateImages();
}

void SpriteMenuItem::setEnabled(bool on)
{
    MenuItem::setEnabled(on);
    updateImages();
}

void SpriteMenuItem::updateImages()
{
    // Disabled wins over pressed.
    const Ref<Node>& wanted = !isEnabled() ? disabled : isSelected() ? pressed : normal;
    const Ref<Node>& shown = wanted ? wanted : normal;
    // Nodes are compared, not places: a node used for both normal and pressed is shown in either
    // state. With no normal image to fall back on, shown is null and the others are hidden.
    for (const auto& image : {normal, pressed, disabled})
        if (image)
            image->setVisible(image == shown);
}

ImageMenuItem* ImageMenuItem::create(const std::string& normal, const std::string& selected,
                                     const std::string& disabled, Action action)
{
    auto* item = pooled(new ImageMenuItem);
    return item->initWithImages(normal, selected, disabled, std::move(action)) ? item : nullptr;
}

bool ImageMenuItem::initWithImages(const std::string& normal, const std::string& selected, const std::string& disabled,
                                   Action action)
{
    const auto picture = [](const std::string& file) { return file.empty() ? nullptr : Sprite::create(file); };
    Sprite* const first = picture(normal);
    // A normal picture that is named but gives no sprite fails here, before the action is moved or
    // a child added. An empty name passes.
    return (first || normal.empty()) && initWithSprites(first, picture(selected), picture(disabled), std::move(action));
}

} // namespace pelio2d
