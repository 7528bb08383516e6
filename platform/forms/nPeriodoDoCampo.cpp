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
TnPeriodoDigitado::TnPeriodo DoDocumento(const TnDM &modulo, const TField &vencimento)
{
    const auto *detalhe = dynamic_cast<const TnDMClientDataSet *>(&modulo);
    const TDateTime hoje = Date(), daLinha = UltimaData(vencimento.DataSet(), &vencimento);
    const bool doMestre = !daLinha && detalhe && detalhe->DmMaster();
    const TDateTime documento = doMestre ? UltimaData(detalhe->DmMaster()->nClientDataSet) : daLinha;
    return {YearOf(documento) == YearOf(hoje) ? documento : StartOfTheMonth(hoje),
            IncMonth(documento < IncMonth(hoje, -12) ? hoje : documento, doMestre ? -1 : -2) + 1};
}

bool Contem(const QString &nomes, const char *expressao)
{
    return nomes.contains(QRegularExpression(expressao, QRegularExpression::CaseInsensitiveOption));
}

}

TnPeriodoDigitado::TnPeriodo PeriodoDe(const TnDMCampos &modulo, const TField &campo)
{
    if (campo.DataType != ftDate && campo.DataType != ftTimeStamp)
        return {};
    const QString nomes = campo.FieldName + u' ' + campo.Caption();
    const bool registro = dynamic_cast<const TnDMClientDataSet *>(&modulo), nova = registro && campo.DataSet().State() == dsInsert,
               f8 = dynamic_cast<const TnDMSelecao *>(&modulo), pedida = !registro && &campo.DataSet() == &modulo.Dados(), // or a process
        ate = nomes.contains("Vencimento até"), vence = !ate && Contem(nomes, "VENC|REPASSE|PREVISAO|PREVINICIO"),
               comeca = pedida && Contem(campo.FieldName, "Inicial|_MAIORIGUAL|Desde|Competencia"),
               passada = comeca || Contem(campo.FieldName, "AQUISICAO|INCORPORACAO|^pDataBaixa|^pDataTransf");
    const TDateTime hoje = Date(), atual = campo.AsDateTime() == DataFinalAberta() ? TDateTime() : campo.AsDateTime(),
                    mes = StartOfTheMonth(atual),
                    naoAdiante = passada ? std::min(IncMonth(hoje, -11), EncodeDate(YearOf(hoje), 1, 1)) : DataFinalAberta();

    if (const TField *inicio = InicioDoPeriodo(campo)) {
        const TDateTime comeco = inicio->AsDateTime();
        if (comeco && (pedida || (nova && !atual)))
            return {comeco, comeco + Contem(campo.FieldName, "VIG")}; // what is in force for a year ends the day before
        if (!atual && comeco > IncMonth(hoje, -12))                   // what has run for years may end any day
            return {std::max(comeco, StartOfTheMonth(hoje)), comeco};
        if (atual && !vence)
            return {std::max(mes, comeco), std::max(IncMonth(StartOfTheMonth(std::min(atual, hoje)), -1), comeco)};
    }
    if (atual && (vence || !(pedida || nova)))
        return {mes, std::min(IncMonth(atual, -6) + vence, naoAdiante)}; // half a year from it, a due date is put off
    if (vence)
        return DoDocumento(modulo, campo);

    // A new row may propose its master's date, which is years old.
    TnPeriodoDigitado::TnPeriodo periodo = TnPeriodoDigitado::PertoDe(nova && std::abs(atual - hoje) > 366 ? TDateTime() : atual);
    const auto escolhido = NoEscolhido(registro ? ChavesDe(modulo) : DMSelecao().ChavesLembradas(), campo, atual);
    if (escolhido.Dia && (registro || !atual))
        periodo = {registro ? escolhido.Dia : periodo.Dia, escolhido.DiaEMes};
    if (comeca && !f8 && atual && YearOf(atual) != YearOf(hoje)) // what shows December from the last time comes to January next
        periodo.DiaEMes = std::max(periodo.DiaEMes, EncodeDate(YearOf(atual), 1, 1));
    else if (passada)
        periodo.DiaEMes = std::min(atual ? mes : periodo.DiaEMes, naoAdiante);
    else if (ate)
        periodo.DiaEMes = std::max(periodo.DiaEMes, IncMonth(hoje, -6));
    return periodo;
}
