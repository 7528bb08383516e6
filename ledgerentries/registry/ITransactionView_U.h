#pragma once
#include <cstdint>

namespace ITransactionView_U {

/// A process that can show all entries of a transaction.
class ITransactionView {
public:
    virtual ~ITransactionView() = default;
    virtual void ShowTransaction(int64_t transacao) = 0;
};

}
