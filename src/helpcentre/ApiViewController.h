#pragma once

#include "helpcentre/Future.h"
#include "helpcentre/ViewController.h"
#include "platform/log/Debug.h"

namespace ZelCenterTool {

// A page whose content is an answer of the help desk, of type T. The content is kept until the page gets another
// `Model`, which says what the page is about.
template <class T>
class ApiViewController : public ViewController {
public:
    void Show() override
    {
        ViewController::Show();
        if (CacheId != Model.Id) RequestContent();
    }

protected:
    virtual std::shared_ptr<Future<T>> PerformRequest() = 0;
    virtual void ReceivedContent(const T& content) = 0;

    std::optional<int64_t> CacheId; // the id of the model whose content the page has; empty while it has none

private:
    void RequestContent()
    {
        CacheId.reset();
        _collection.Clear();
        ShowPreloader(PreloaderState::Loading);
        PerformRequest()->OnComplete(this, [this, id = Model.Id](const Future<T>& answer) {
            if (id != Model.Id || id == CacheId) return; // the page has another model by now, or its content already
            answer.State() == FutureState::Success ? OnContentReceived(answer) : OnContentError(answer);
        });
    }
    void OnContentReceived(const Future<T>& answer)
    {
        ShowPreloader(PreloaderState::Hidden);
        CacheId = Model.Id;
        ReceivedContent(answer.Value());
        PlaceElements();
    }
    void OnContentError(const Future<T>& answer)
    {
        Debug::LogWarning("ZEL Center [" + std::string(GetType().name) + "] - " + answer.Error());
        ShowPreloader(PreloaderState::Error);
    }
};

} // namespace ZelCenterTool
