/*
 * Gives a form two masks, one for inscriptions and one for activity codes, and rewrites stored
 * values when a mask changes. The member unidade supplies field names, tables and messages. The
 * person's answers are asked for beforehand and kept in two flags, which the update of the record
 * reads later; so PerguntarSeFormata has to run before the changes are applied.
 */
#include "nZovDMComMascaras_U.h"
#include "nDialogos.h"
#include "nMascaraDlg.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace nZovDMComMascaras_U {

void TnZovDMComMascaras::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    for (const char *mascara : {unidade.Inscricao.Campo, unidade.Atividade.Campo})
        PegarDefinicao(mascara).OnButtonClick = EditarMascara;
}

QStringList TnZovDMComMascaras::PegarRelatorios() const
{
    return PegarModuloAtual() == npmnFpa ? QStringList() : QStringList{unidade.Relatorio};
}

void TnZovDMComMascaras::ProporMascara(const char *campo)
{
    // An empty mask is filled with "c" to the size of the field, so a size of 5 gives "ccccc".
    // Outside editing nothing is assigned.
    if (TField &mascara = Campo(campo); nClientDataSet.Editando() && mascara.AsString().isEmpty())
        mascara = QString(mascara.Size, u'c');
}

void TnZovDMComMascaras::ValidarSimplesFederal() const
{
    if (Campo("SIMPLESFEDERAL").AsBoolean() && Campo("ALIQSIMPLESFEDERAL").AsFloat() <= 0)
        throw EnField("ALIQSIMPLESFEDERAL", "Valor da alíquota de acréscimo para Simples Federal incorreta!");
}

void TnZovDMComMascaras::ValidarMascara(const TnMascara &mascara) const
{
    // An empty mask passes; only a filled one has to be well formed.
    if (const QString texto = Campo(mascara.Campo).AsString(); !texto.isEmpty() && !ValidarFormatoMascara(texto))
        throw EnField(mascara.Campo, mascara.Invalida);
}

void TnZovDMComMascaras::PerguntarSeFormata()
{
    const auto perguntar = [this](const TnMascara &mascara) {
        const TField &campo = Campo(mascara.Campo);
        // A mask of "c" alone, which an empty one becomes, takes everything as it is.
        if (campo.OldValue().AsString().isEmpty() && campo.AsString().count(u'c') == campo.AsString().size())
            return false;
        // The question stands last, so it appears only for an existing record, a person allowed to
        // configure and a mask that really changed. The answer 0 is the position of "Sim".
        return nClientDataSet.State() == dsEdit && PodeConfigurarVisual() && campo.OldValue().AsString() != campo.AsString()
            && nMessageDlg(mascara.Pergunta, mtConfirmation, {"Sim", "Não"}) == 0;
    };
    inscricoes = perguntar(unidade.Inscricao);
    atividades = perguntar(unidade.Atividade);
}

void TnZovDMComMascaras::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    // Inserted and deleted rows have no old mask to convert from.
    if (linha.Kind != ukModify)
        return;
    TFieldsWhere onde;
    // The row has been updated by now, so it is found by the new values of its key.
    for (const QString &parte : SepararNomes(ChavePrimaria()))
        onde.Add(parte, linha.NewValue(parte));
    if (const char *campo = unidade.Inscricao.Campo; inscricoes)
        FormatarInscricoes(linha.NewValue(campo).AsString(), linha.OldValue(campo).AsString(), onde.Condicao, onde.Valores);
    if (const char *campo = unidade.Atividade.Campo; atividades)
        FormatarAtividades(linha.NewValue(campo).AsString(), linha.OldValue(campo).AsString(), onde.Condicao, onde.Valores);
}

void TnZovDMComMascaras::FormatarAtividades(const QString &nova, const QString &antiga, const QString &condicao,
                                            const VariantList &chave) const
{
    const QString coluna = unidade.CodigoAtividade;
    const auto codigos = ExecutarSQL(QString("select %1 from %2 where %3").arg(coluna, unidade.TabelaAtividade, condicao), chave);
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(*codigos, "Formatando Dados...");
    try {
        for (; !codigos->Eof(); codigos->Next(), progresso->IncProgressoTotal()) {
            // The code is carried from the old mask to the new one; if it comes out the same, no
            // update is sent.
            const QString antigo = codigos->Fields(0).AsString(), novo = AlterarConteudoMascara(antigo, antiga, nova);
            if (novo == antigo)
                continue;
            // Each code starts again from the key of the unit, so conditions of earlier codes
            // don't pile up.
            TFieldsWhere onde{condicao, chave};
            onde.Add(coluna, antigo);
            // The establishments hold the same code and must change with the table, or they would
            // point to one that no longer exists.
            for (const char *tabela : {unidade.TabelaAtividade, "ESTAB"})
                UpDateValorCampo(tabela, coluna, novo, onde.Condicao, onde.Valores);
        }
    } catch (const Exception &) {
        // The unit's own message replaces the cause, whichever update failed.
        throw Exception(unidade.ErroAtividade);
    }
}

}
