#pragma once
#include "nDMClientDataSet.h"

/// Small records that an accounting entry can have one of.
namespace nCtbDMLctoCtbAnexos_U {

/// Its form closes when the record is stored or deleted.
class TnCtbDMAnexo : public TnDMClientDataSet {
public:
    /// Shows only this entry's record, and puts it in edition; a missing one is begun.
    void Editar(int64_t empresa, int64_t chave);

protected:
    void Abrir(int64_t empresa, int64_t chave);
    void Fechar() const;
    void nClientDataSetAfterPost() override { Fechar(); }
    void nClientDataSetAfterDelete() override { Fechar(); }
};

/// When the fact of an out-of-period entry took place.
class TnCtbDMLctoCtbExtemp : public TnCtbDMAnexo {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, ChaveLcto = 0;
    void CarregarLctoCtb() { Editar(CodigoEmpresa, ChaveLcto); }
    void ValidarDado() override;
};

class TnCtbDMLctoCtbParticipante : public TnCtbDMAnexo {
public:
    int64_t CodigoEmpresa = 0, ChaveLctoCtb = 0, ContaDebito = 0, ContaCredito = 0;
    bool AlterouContaDebito = false, AlterouContaCredito = false; ///< that side's participant no longer holds
    void FiltrarChaveLctoCtb();
    void DataModuleCreate() override;
    void ValidarDado() override;

protected:
    void nClientDataSetAfterCancel() override { Fechar(); }

private:
    /// An account with participants of its own takes only those.
    QString Permitidos(const TField &participante) const;
};

/// The entry in a rural producer's cash book.
class TnCtbDMLctoCtbQ100 : public TnCtbDMAnexo {
public:
    void DataModuleCreate() override;
    void ConfigurarCampo(TField *campo) override;

protected:
    void nClientDataSetNewRecord() override;
    void nClientDataSetAfterCancel() override;
};

/// The corporate entry that a fiscal one takes back.
class TnCtbDMRelacLctoCtbIFRS : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
};

/// The chart, whose searches keep the groups above what they find.
class TnCtbDCPlanoEspec : public TnDMClientDataSet {
public:
    QString GetFormClass() const override { return "TnCtbFCPlanoEspec"; }
    void AntesConfigurar(TnFormulario &form) override;
};

}
