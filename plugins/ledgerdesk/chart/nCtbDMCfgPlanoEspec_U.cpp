#include "nClassificacaoDoGrupo.h"
#include "nConfirma.h"

namespace nCtbDMCfgPlanoEspec_U {

/// The account groups of a company. In a group of customers and suppliers a person has one account number for all companies. Where this
/// one's chart has it for somebody else, the person's entries would go there.
class TnCtbDMCfgPlanoEspec : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        for (const char *campo : {"CLASSIFCLIENTE", "CLASSIFFORNEC"})
            PontuarPeloGrupo(*this, campo, [this](const QString &mascara) {
                const TField *doGrupo = nClientDataSet.FindField(mascara);
                return doGrupo ? doGrupo->AsString() : QString();
            });
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const TField &grupo = Campo("CODIGOGRUPESSOA");
        if (!PodeConfigurarVisual() || grupo.IsNull() || (nClientDataSet.State() == dsEdit && grupo.AsVariant() == grupo.OldValue()))
            return;
        const Variant alheia = PegarValorCampo(
            "GRUPESSOACONTACTB G join PESSOA N on N.CODIGOPESSOA = G.CODIGOPESSOA "
            "join PLANOESPEC P on P.CONTACTB in (G.CONTACTBCLI, G.CONTACTBFOR)",
            "P.CONTACTB, P.DESCRCONTA, N.NOMEPESSOA",
            "G.CODIGOGRUPESSOA = :GRUPO and P.CODIGOEMPRESA = :EMPRESA and N.NOMEPESSOA not starting with coalesce(P.DESCRCONTA, '')",
            {grupo.AsVariant(), Campo("CODIGOEMPRESA").AsVariant()});
        if (!alheia[0].IsNull()
            && !Confirma(
                QString("Neste grupo a conta %1 é de %2, e no plano desta empresa ela é \"%3\": os lançamentos iriam para lá. Usar "
                        "o grupo assim mesmo?")
                    .arg(alheia[0].AsString(), alheia[2].AsString(), alheia[1].AsString())))
            throw EnField(grupo, "O plano de contas já tem números deste grupo.");
    }
};

N_CLASSE(TnCtbDMCfgPlanoEspec);

}
