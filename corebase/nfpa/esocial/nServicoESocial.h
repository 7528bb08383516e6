#pragma once
#include <cstdint>

/// Whoever sends the events to eSocial. This one sends nothing, and so has nothing to learn.
class TServicoESocial {
public:
    virtual ~TServicoESocial() = default;
    /// Settings of this kind have changed for a range of companies.
    virtual void Recarregar(int /*tipo*/, int64_t /*deEmpresa*/, int64_t /*ateEmpresa*/) {}
    /// The company's events are sent.
    virtual bool AtendeEmpresa(int64_t /*empresa*/) { return false; }
};

TServicoESocial &eSocial();
/// The caller keeps it; nullptr gives the usual one back.
void SetServicoESocial(TServicoESocial *outro);
