#include "nDMClientDataSet.h"
#include "nInscrFederalCampo.h"
#include "nUtilDB.h"

namespace nZovDMPROCURADOR_U {

/// Who signs a company's digital books in its name, one at a time.
class TnZovDMPROCURADOR : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void ValidarDado() override;

private:
    void ValidarNumero();
};

void TnZovDMPROCURADOR::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PegarDefinicao("INSCRFEDERAL").OnExit = [this](TField &) {
        if (nClientDataSet.Editando())
            ValidarNumero();
    };
}

/// A foreign number stays as it was typed: the form of a CPF would take its letters.
void TnZovDMPROCURADOR::ValidarNumero()
{
    TField &numero = Campo("INSCRFEDERAL");
    const auto tipo = TipoDaInscricao(Campo("TIPOINSCR"));
    if (!tipo)
        return;
    Reescrever(numero, FormatarInscrFederal(*tipo, numero.AsString()));
    ValidarInscricao(numero, tipo);
}

void TnZovDMPROCURADOR::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    ValidarNumero(); // its kind may have been changed since
    if (Campo("DATAFIMVIGENCIA").AsDateTime() < Campo("DATAINIVIGENCIA").AsDateTime())
        throw EnField("DATAFIMVIGENCIA", "O final da vigência não pode ser anterior ao seu início!");
    const Variant outro = PegarValorCampo("PROCURADOR", "NOMEPROCURADOR",
                                          "CODIGOEMPRESA = :EMPRESA and CODIGOPROCURADOR <> :PROCURADOR and "
                                          "DATAFIMVIGENCIA >= :INICIO and DATAINIVIGENCIA <= :FIM",
                                          {Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOPROCURADOR").AsInteger(),
                                           Campo("DATAINIVIGENCIA").AsDateTime(), Campo("DATAFIMVIGENCIA").AsDateTime()});
    if (!outro.IsNull())
        throw EnField("DATAINIVIGENCIA", QString("Já existe o Procurador %1 cadastrado neste período!").arg(outro.AsString()));
}

N_CLASSE(TnZovDMPROCURADOR);

}
