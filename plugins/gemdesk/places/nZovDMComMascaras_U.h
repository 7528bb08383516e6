#pragma once
#include "nDMClientDataSet.h"

namespace nZovDMComMascaras_U {

/// What states and municipalities share: a mask for their registration numbers and one for their activity codes. When one of
/// them changes, the person may have what is stored laid out anew, in the transaction of the row.
class TnZovDMComMascaras : public TnDMClientDataSet {
public:
    struct TnMascara {
        const char *Campo, *Invalida, *Pergunta;
    };
    struct TnUnidade {
        TnMascara Inscricao, Atividade;
        const char *TabelaAtividade, *CodigoAtividade, *ErroAtividade;
        const char *Relatorio;
    };
    explicit TnZovDMComMascaras(const TnUnidade &unidade) : unidade(unidade) {}

    void DataModuleCreate() override;
    QStringList PegarRelatorios() const override;

protected:
    /// An empty mask of the row under edition becomes the one that formats nothing.
    void ProporMascara(const char *campo);
    void ValidarSimplesFederal() const;
    /// An empty one passes.
    void ValidarMascara(const TnMascara &mascara) const;
    /// The last step of the checks.
    void PerguntarSeFormata();

    /// Gets the condition on the unit's rows in any table, and its values.
    virtual void FormatarInscricoes(const QString &nova, const QString &antiga, const QString &condicao, const VariantList &chave) = 0;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

    const TnUnidade &unidade;

private:
    void FormatarAtividades(const QString &nova, const QString &antiga, const QString &condicao, const VariantList &chave) const;
    bool inscricoes = false, atividades = false; ///< what the person wants laid out anew
};

}
