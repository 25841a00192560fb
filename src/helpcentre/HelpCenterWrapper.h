#pragma once

#include "helpcentre/AbstractViewWrapper.h"
#include "helpcentre/CultureName.h"

#include <optional>
#include <string>
#include <vector>

namespace ZelCenterTool {

class ElementFactory;
class NavigationController;

// The panel with the help desk's pages: one for its topics, one for the sections of a topic, and one for the articles
// of a section.
class HelpCenterWrapper : public AbstractViewWrapper {
public:
    void Open() override;

    NavigationController& Navigation() const { return *_navigation; }
    ElementFactory& Elements() const { return *_elements; }
    // Returns the name of the topic's icon, or "" if it has none.
    std::string GetTopicIcon(int64_t categoryId) const;

private:
    Ref<NavigationController> _navigation;
    Ref<ElementFactory> _elements;
    std::vector<std::string> _topicIcons; // the first belongs to the topic with id 1, and so on
    std::optional<Language> _language;    // of the pages that `_navigation` has cached
    PUBLISH(HelpCenterWrapper, AbstractViewWrapper, _navigation, _elements, _topicIcons)
};

} // namespace ZelCenterTool
