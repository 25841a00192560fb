#pragma once

#include "helpcentre/AbstractViewWrapper.h"
#include "helpcentre/CultureName.h"

#include <optional>
#include <string>
#include <vector>

namespace ZelCenterTool {

class ElementFactory;
class NavigationController;

// The help centre proper: the topics of the help desk, the sections of one, and the articles of a section, each a page.
class HelpCenterWrapper : public AbstractViewWrapper {
public:
    void Open() override;

    NavigationController& Navigation() const { return *_navigation; }
    ElementFactory& Elements() const { return *_elements; }
    // Empty for a topic without one.
    std::string GetTopicIcon(int64_t categoryId) const;

private:
    Ref<NavigationController> _navigation;
    Ref<ElementFactory> _elements;
    std::vector<std::string> _topicIcons; // by the ids of the topics, from 1 on
    std::optional<Language> _language;    // of the pages that are kept
    PUBLISH(HelpCenterWrapper, AbstractViewWrapper, _navigation, _elements, _topicIcons)
};

} // namespace ZelCenterTool
