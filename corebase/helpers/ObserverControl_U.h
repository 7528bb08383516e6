#pragma once
#include <functional>
#include <map>

namespace ObserverControl_U {

enum TObserverNotifyType {
    ntNulo = 0,
    ntCdsInsert = 1,
    ntCdsPost = 2,
    ntCdsCancel = 3,
    ntCdsScroll = 4,
    ntCdsDelete = 5,
    ntAtualizado = 6,
    ntNotifySuccess = 7,
    ntNotifyError = 8,
};

/// Lets an object tell others what happens to it, in the order in which they came:
///     TObserverControl<TnPeriodos> ObserverControl{*this};
///     …
///     ObserverControl.Notify(ntCdsPost);
template <class T> class TObserverControl {
public:
    using TAction = std::function<void(T &sender, TObserverNotifyType tipo)>;

    explicit TObserverControl(T &observed) : observed(observed) {}
    TObserverControl(const TObserverControl &) = delete;

    /// After each notice another one says whether all observers took it well.
    bool SendSuccessNotify = false;

    /// One that is attached already keeps its first action.
    void Attach(const void *observer, TAction action)
    {
        for (const auto &[ordem, registro] : observers)
            if (registro.Observer == observer)
                return;
        AddObserver(observer, std::move(action));
    }
    void AddObserver(const void *observer, TAction action) { observers.emplace(nextOrder++, TRecObserver{observer, std::move(action)}); }
    void Detach(const void *observer)
    {
        std::erase_if(observers, [&](const auto &item) { return item.second.Observer == observer; });
    }

    void Notify(TObserverNotifyType tipo)
    {
        if (!SendSuccessNotify || tipo == ntNotifySuccess || tipo == ntNotifyError)
            SendNotify(tipo);
        else
            SendNotifyWithSuccessControl(tipo);
    }
    void SendNotifyWithSuccessControl(TObserverNotifyType tipo)
    {
        try {
            SendNotify(tipo);
            SendNotify(ntNotifySuccess);
        } catch (...) {
            SendNotify(ntNotifyError);
            throw;
        }
    }
    void SendNotify(TObserverNotifyType tipo)
    {
        // Observers may come and go meanwhile; one that comes is told as well.
        for (auto item = observers.begin(); item != observers.end();) {
            const int ordem = item->first;
            const TAction action = item->second.Action;
            action(observed, tipo);
            item = observers.upper_bound(ordem);
        }
    }

private:
    struct TRecObserver {
        const void *Observer;
        TAction Action;
    };
    T &observed;
    std::map<int, TRecObserver> observers;
    int nextOrder = 0;
};

}
