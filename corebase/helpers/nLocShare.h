#pragma once

/// What the financial and real-estate objects have in common: contracts, receipts, transactions, stock, costs.
namespace nLocShare {

/// Their base. Whoever makes one owns it; several owners share it by std::shared_ptr.
class TIObject {
public:
    virtual ~TIObject() = default;

protected:
    TIObject() = default;
    TIObject(const TIObject &) = default;
    TIObject &operator=(const TIObject &) = default;
};

/// Compared by its values; each class decides which ones count.
template <class T> class IValueObject {
public:
    virtual bool MesmoQue(const T &outro) const = 0;

protected:
    ~IValueObject() = default;
};

/// Has an identity of its own: a property, a contract.
template <class T> class IEntidade {
protected:
    ~IEntidade() = default;
};

}
