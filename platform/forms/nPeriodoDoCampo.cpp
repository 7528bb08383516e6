#include "nPeriodoDoCampo.h"
#include "nDMClientDataSet.h"
#include "nDMSelecao.h"
#include "nDateUtil.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nValidarPeriodos.h"
#include <QRegularExpression>

namespace {

/// The keys by which a registry's rows are chosen; a detail has those of its master.
QStringList ChavesDe(const TnDM &modulo)
{
    const auto *detalhe = dynamic_cast<const TnDMClientDataSet *>(&modulo);
    return SepararNomes(modulo.PegarVerificaSelecao() + u';' + modulo.PegarMasterVerificaSelecao())
        + (detalhe && detalhe->DmMaster() ? ChavesDe(*detalhe->DmMaster()) : QStringList());
}

/// Near the date that is shown, in the period that was chosen by these keys.
TnPeriodoDigitado::TnPeriodo NoEscolhido(const QStringList &chaves, const TField &campo, TDateTime atual)
{
    for (const QString &chave : chaves)
        if (chave.endsWith(u"_MAIORIGUAL", Qt::CaseInsensitive) && Selecao().Tem(chave)) {
            const QString daChave = chave.chopped(11), fim = daChave + "_MENORIGUAL";
            const TDateTime ate = chaves.contains(fim, Qt::CaseInsensitive) ? Selecao().Param(fim).AsDateTime() : TDateTime();
            if (!ate && !atual && !campo.FieldName.compare(daChave, Qt::CaseInsensitive))
                atual = IncMonth(Date(), -1); // taxes are entered in the month after theirs
            return TnPeriodoDigitado::Entre(Selecao().Param(chave).AsDateTime(), ate, atual);
        }
    return {};
}

/// The last date of a row, or the last one before a field.
TDateTime UltimaData(const TnClientDataSet &linha, const TField *antesDe = nullptr)
{
    TDateTime ultima;
    for (int i = 0; i < linha.FieldCount() && &linha.Fields(i) != antesDe; ++i)
        if (const TField &campo = linha.Fields(i); (campo.DataType == ftDate || campo.DataType == ftTimeStamp) && campo.AsDateTime())
            ultima = campo.AsDateTime();
    return ultima;
}

/// A new due date goes by its document, the last date before it in its row or else its master's. Instalments fall on its day.
/// One that is itself ahead, such as a yearly tax until 31/12, is as of today.
TnPeriodoDigitado::TnPeriodo DoDocumento(const TnDM &modulo, const TField &vencimento)
{
    const auto *detalhe = dynamic_cast<const TnDMClientDataSet *>(&modulo);
    const TDateTime hoje = Date(), daLinha = UltimaData(vencimento.DataSet(), &vencimento);
    const bool doMestre = !daLinha && detalhe && detalhe->DmMaster();
    const TDateTime documento = doMestre ? UltimaData(detalhe->DmMaster()->nClientDataSet) : daLinha;
    return {YearOf(documento) == YearOf(hoje) ? documento : StartOfTheMonth(hoje),
            IncMonth(documento < IncMonth(hoje, -12) || documento > hoje ? hoje : documento, doMestre ? -1 : -2) + 1};
}

bool Contem(const QString &nomes, const char *expressao)
{
    return nomes.contains(QRegularExpression(expressao, QRegularExpression::CaseInsensitiveOption));
}

}

/// The first kind that fits holds. Without what it says itself, a day alone is in the month that is shown.
TnPeriodoDigitado::TnPeriodo PeriodoDe(const TnDMCampos &modulo, const TField &campo)
{
    if (campo.DataType != ftDate && campo.DataType != ftTimeStamp)
        return {};
    const QString nomes = campo.FieldName + u' ' + campo.Caption();
    const bool registro = dynamic_cast<const TnDMClientDataSet *>(&modulo), nova = registro && campo.DataSet().State() == dsInsert,
               pedida = !registro && &campo.DataSet() == &modulo.Dados(), // by a process, and no cell of its grid
        ate = nomes.contains("Vencimento até"), vence = !ate && Contem(nomes, "VENC|REPASSE|PREVISAO|PREVINICIO");
    const TDateTime hoje = Date(), atual = campo.AsDateTime() == DataFinalAberta() ? TDateTime() : campo.AsDateTime(),
                    mes = atual ? StartOfTheMonth(atual) : atual;

    // A period ends after its beginning.
    if (const TField *inicio = InicioDoPeriodo(campo)) {
        const TDateTime comeco = inicio->AsDateTime();
        if (comeco && (pedida || (nova && !atual)))
            return {comeco, comeco + Contem(campo.FieldName, "VIG")}; // what is in force for a year ends the day before
        if (!atual && comeco > IncMonth(hoje, -12))                   // what has run for years may end any day
            return {std::max(comeco, StartOfTheMonth(hoje)), comeco};
        if (atual && !vence)
            return {std::max(mes, comeco), std::max(IncMonth(StartOfTheMonth(std::min(atual, hoje)), -1), comeco)};
    }

    // What is due comes after its document, also where the last document's date is shown.
    if (vence) {
        const auto doDocumento = DoDocumento(modulo, campo);
        if (!atual)
            return doDocumento;
        if ((pedida || nova) && atual < IncMonth(doDocumento.DiaEMes, 12))
            return {mes, doDocumento.DiaEMes};
        // Any other due date that is shown is put off rather than brought forward.
        return {mes, std::clamp(StartOfTheMonth(hoje), IncMonth(atual, -6), IncMonth(atual, -3)) + 1};
    }

    // What is renewed or moves on with the time comes next, after what is shown.
    if (atual && registro && !nova && Contem(nomes, "ALTER|EXERC|LCTOUSU|SEGURO|VIGENCIA|OPCAOINI|ANGARI|ENTREGACHAVE"))
        return {mes, atual > hoje ? IncMonth(atual, -2) : IncMonth(hoje, -10)};

    // Any other date that is stored, or that a process proposes, is only corrected.
    if (atual && !pedida && !nova)
        return {mes, IncMonth(atual, -6)};

    // The rest is near what is shown, or today, and in the period that was chosen. A new row may propose its master's date, years old.
    auto periodo = TnPeriodoDigitado::PertoDe(nova && std::abs(atual - hoje) > 366 ? TDateTime() : atual);
    const auto escolhido = NoEscolhido(registro ? ChavesDe(modulo) : DMSelecao().ChavesLembradas(), campo, atual);
    if (escolhido.Dia && (registro || !atual))
        periodo = {registro ? escolhido.Dia : periodo.Dia, escolhido.DiaEMes};
    const TDateTime naoAdiante = std::min({atual ? mes : periodo.DiaEMes, IncMonth(hoje, -11), EncodeDate(YearOf(hoje), 1, 1)});

    // What has happened isn't ahead.
    if (Contem(campo.FieldName, "AQUISICAO|INCORPORACAO|^pDataBaixa|^pDataTransf"))
        return {atual ? periodo.Dia : IncMonth(hoje, -1) + 1, naoAdiante};

    // Nor is that from which on a process lists.
    if (pedida && Contem(campo.FieldName, "Inicial|_MAIORIGUAL|Desde|Competencia"))
        return {periodo.Dia, naoAdiante};
    if (ate) // a list of what is due reaches ahead
        periodo.DiaEMes = std::max(periodo.DiaEMes, IncMonth(hoje, -6));
    return periodo;
}
