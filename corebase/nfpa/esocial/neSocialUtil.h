#pragma once
#include <QString>

/// What the sender of eSocial events says to a change of the layout's version. This one allows every change and has no events to
/// make. Company 0 is all of them.
class TneSocialUtil {
public:
    virtual ~TneSocialUtil() = default;
    /// Why the change can't be made; empty when it can.
    virtual QString VerificarMudancaLeiaute(int64_t /*empresa*/, int64_t /*de*/, int64_t /*para*/) { return {}; }
    virtual bool TeveAlteracaoLeiaute(int64_t de, int64_t para) { return de != para; }
    virtual void GerarEventoEMPAntecipFerias(int64_t /*empresa*/) {}

    /// Above the company's contracts and pre-admissions, which share their codes.
    int64_t PegarProximoCodigoFuncContr(int64_t empresa) const;
    /// For this connection: deleting a transaction no longer looks for those that name it.
    void DesabilitarGatilhoeSocialTransacao() const;
    void HabilitarGatilhoeSocialTransacao() const;
};

TneSocialUtil &eSocialUtil();
/// The caller keeps it; nullptr gives the usual one back.
void SeteSocialUtil(TneSocialUtil *outro);
