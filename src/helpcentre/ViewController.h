#pragma once

#include "helpcentre/ElementCollection.h"
#include "helpcentre/ElementFactory.h"
#include "helpcentre/HelpCenterViewModel.h"
#include "helpcentre/PreloaderElement.h"

namespace ZelCenterTool {

class NavigationController;

// Base of the help centre's pages. The game's own views have another base class, `::ViewController`.
class ViewController : public Component {
public:
    HelpCenterViewModel Model;

    virtual void Show();
    virtual void Hide();

protected:
    void OnWake() override;
    static NavigationController& Navigation();
    // The title that players read.
    virtual std::string GetTitle() const { return Model.Name; }

    template <class T>
    T& AddElement()
    {
        T& element = _factory->AddElement<T>(GetObject());
        _collection.Add(element);
        return element;
    }
    template <class T>
    T& AddElement(const std::string& text)
    {
        T& element = AddElement<T>();
        element.SetText(text);
        return element;
    }
    // Call this after elements were added, or have changed their height.
    void PlaceElements();
    // Does nothing while another page is in front.
    void ShowPreloader(PreloaderState state);

    ElementCollection _collection;

private:
    Ref<ElementFactory> _factory;
    PUBLISH(ZelCenterTool::ViewController, Component)
};

} // namespace ZelCenterTool
