#include "nDMClientDataSet.h"
#include "nInscrFederalCampo.h"
#include "nUtilDB.h"

namespace nZovDMPROCURADOR_U {

/// Who signs a company's digital books in its name, one at a time.
class TnZovDMPROCURADOR : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void ValidarDado() override;
};

void TnZovDMPROCURADOR::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PegarDefinicao("INSCRFEDERAL").OnExit = [this](TField &numero) {
        // A foreign number stays as it was typed: the form of a CPF would take its letters.
        const auto tipo = TipoDaInscricao(Campo("TIPOINSCR"));
        if (!nClientDataSet.Editando() || !tipo)
            return;
        Reescrever(numero, FormatarInscrFederal(*tipo, numero.AsString()));
        ValidarInscricao(numero, tipo);
    };
}

void TnZovDMPROCURADOR::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    const Variant outro = PegarValorCampo(
        "PROCURADOR", "NOMEPROCURADOR",
        "CODIGOEMPRESA = :EMPRESA and CODIGOPROCURADOR <> :PROCURADOR and "
        "(DATAINIVIGENCIA <= :INICIO and DATAFIMVIGENCIA >= :INICIO or DATAINIVIGENCIA <= :FIM and DATAFIMVIGENCIA >= :FIM)",
        {Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOPROCURADOR").AsInteger(), Campo("DATAINIVIGENCIA").AsDateTime(),
         Campo("DATAFIMVIGENCIA").AsDateTime()});
    if (!outro.IsNull())
        throw EnField("DATAINIVIGENCIA", QString("Já existe o Procurador %1 cadastrado neste período!").arg(outro.AsString()));
}

N_CLASSE(TnZovDMPROCURADOR);

}
