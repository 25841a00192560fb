#pragma once

#include "helpcentre/Future.h"
#include "helpcentre/ViewController.h"
#include "platform/log/Debug.h"

namespace ZelCenterTool {

// A page that the help desk fills, with an answer of type T. What it shows is kept until it gets another model.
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

    std::optional<int64_t> CacheId; // the model that the elements belong to

private:
    void RequestContent()
    {
        CacheId.reset();
        _collection.Clear();
        ShowPreloader(PreloaderState::Loading);
        PerformRequest()->OnComplete(this, [this, id = Model.Id](const Future<T>& answer) {
            if (id != Model.Id || id == CacheId) return; // it comes too late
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
