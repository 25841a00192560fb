/*
 * Finds the template to copy by the type of element that the caller names, so pages need no
 * reference to the templates themselves.
 */
#pragma once

#include "helpcentre/ArticleToggleElement.h"
#include "helpcentre/CategoryButtonElement.h"
#include "helpcentre/LogoElement.h"
#include "helpcentre/SpaceElement.h"
#include "helpcentre/TitleElement.h"
#include "platform/objects/SceneObject.h"

#include <tuple>

namespace ZelCenterTool {

// Creates the elements of the pages from their templates.
class ElementFactory : public Component {
public:
    // Instantiates the template whose element is of type T.
    template <class T>
    T& AddElement(SceneObject& container) const
    {
        // The lookup by type happens at compile time: a T that isn't in the tuple exactly once
        // doesn't compile. A new kind of element therefore needs a field, an entry in this tuple
        // and one in PUBLISH.
        return SceneObject::Instantiate(
            *std::get<const Ref<T>&>(
                std::tie(_titleElement, _logoElement, _categoryButtonElement, _articleToggleElement, _spaceElement)),
            &container);
    }

private:
    Ref<TitleElement> _titleElement;
    Ref<LogoElement> _logoElement;
    Ref<CategoryButtonElement> _categoryButtonElement;
    Ref<ArticleToggleElement> _articleToggleElement;
    Ref<SpaceElement> _spaceElement;
    PUBLISH(ElementFactory, Component, _titleElement, _logoElement, _categoryButtonElement, _articleToggleElement,
            _spaceElement)
};

} // namespace ZelCenterTool
