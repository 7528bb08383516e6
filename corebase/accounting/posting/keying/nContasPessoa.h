#pragma once
#include <cstdint>

/// The accounts of customers and suppliers, as the keying of entries needs them. The module registered as
/// "TnFisDMControlePessoa" derives from it.
class IContasPessoa {
public:
    virtual ~IContasPessoa() = default;

    // 0 when the person has none and none could be reserved.
    virtual int64_t ContaCli(int64_t empresa, int64_t estab, int64_t pessoa) = 0;
    virtual int64_t ContaFor(int64_t empresa, int64_t estab, int64_t pessoa) = 0;
    // They make the account where the company's chart lacks it.
    virtual bool ChecarContaCli(int64_t empresa, int64_t pessoa, int64_t conta) = 0;
    virtual bool ChecarContaFor(int64_t empresa, int64_t pessoa, int64_t conta) = 0;
};
