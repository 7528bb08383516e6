#pragma once
#include <QMimeData>

/// A QPlainTextEdit or QTextEdit that people type in. Qt's own takes the first thing of the clipboard, also where there is none.
template <class T> class TnTextoQueCola final : public T {
public:
    using T::T;

protected:
    void insertFromMimeData(const QMimeData *dados) override
    {
        if (!dados->formats().isEmpty())
            T::insertFromMimeData(dados);
    }
};
