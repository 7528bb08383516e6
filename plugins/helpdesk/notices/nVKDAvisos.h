#pragma once
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"

// Notices that users write to each other, and who is to read them.
namespace nVKDAvisos {

/// The reading time of a notice that is still unread, for statements: a bound zero date would arrive as null.
inline const QString NaoLido = "DATE '1899-12-30'";

class TnVKDDMAviso : public TnDMClientDataSet {
public:
    /// What the next new notice begins with.
    struct TnSugestao {
        QString Assunto, Texto;
        Variant Destinatario;
    } Sugestao;

    void ValidarDado() override;

protected:
    void nClientDataSetBeforeOpen() override;
    void nClientDataSetAfterInsert() override;
    void nClientDataSetBeforePost() override;
    void nClientDataSetBeforeDelete() override;

private:
    void ValidarRemetente() const;
    void PedirDestinos();
    Variant destinatario;
};

class TnVKDDMAvisoDestin : public TnDMClientDataSet {
public:
    void ValidarDado() override;

protected:
    void nClientDataSetBeforeDelete() override;
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override;

private:
    void ValidarDono() const;
};

/// Addresses a notice to users, to the members of groups or, without either, to everybody.
class TnVKDDPGerarAvisoDestin : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgExibir = true; }
    void npqPowerParamParamChange(TnpqParamItem param) override;
    void Executar() override;
};

}
