/*
 * Fills accounting entries from the rows of a programme and copies a finished entry into the later
 * months of a period. A fill runs from VerificarCarregarDados, which loads the rows or steps to
 * the next one, to InserirLctoCTB, which writes the row into the caller's dataset and locks or
 * frees its fields. The row cursor, SeqProg and the company and programme last used stay in the
 * object between calls, so the codes and CdsLctoProg are set before a call.
 * GerarLancamentosPeriodo works from the entry alone and does nothing until GerarPeriodo is on.
 */
#include "nUtilControleLctoPadrao_U.h"
#include "nDateUtil.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilCtb_U.h"
#include "nUtilDB.h"
#include <QRegularExpression>

using namespace nUtilCtb_U;

namespace nUtilControleLctoPadrao_U {

namespace {

/// Where a row takes the entry's establishment from.
enum TipoEstab { EstabInformado = 1, EstabSelecionado = 2, EstabProprio = 3 };

void Liberar(TField &campo, bool sim)
{
    campo.Definicao.Enabled = sim;
    campo.DataSet().AvisarConfiguracao(campo);
}

QString ComMeses(QString texto, TDateTime data)
{
    // For 15/01/2024 the two names become 12/2023 and 01/2024; IncMonth carries the step over the
    // turn of the year.
    for (const auto &[nome, meses] : {std::pair("[DICDATAMESANOANTERIOR]", -1), {"[DICDATAMESANOATUAL]", 0}})
        texto.replace(QLatin1String(nome), FormatDateTime("mm/yyyy", IncMonth(data, meses)), Qt::CaseInsensitive);
    return texto;
}

/// The entry's complement, with the months that its history or the standard entry's own text names moved along to those of a copy.
Variant ComplementoNoMes(const TnClientDataSet &lancamento, TDateTime data, const QString &padrao)
{
    const TField &complemento = lancamento["COMPLHIST"];
    const QString preenchido = ComMeses(padrao, lancamento["DATALCTOCTB"].AsDateTime());
    // An exact match shows that the standard text was not changed after it was filled in, so it is
    // filled in again for the copy's date. A standard text that names no month fails the first
    // test and is left to the history.
    if (preenchido != padrao && preenchido == complemento.AsString())
        return ComMeses(padrao, data);
    // Without a history there are no names to match the parts against, so the complement goes over
    // as it is, null included.
    if (complemento.IsNull() || lancamento["CODIGOHISTCTB"].IsNull())
        return complemento.AsVariant();
    static const QRegularExpression lugar(R"(\[([^\]]*)\])");
    const QString historico =
        PegarValorCampo("HISTORICOCTB", "DESCRHISTCTB", "CODIGOHISTCTB = :HISTORICO", {lancamento["CODIGOHISTCTB"].AsVariant()})
            .AsString()
            .toUpper();
    // The parts stand in the order of the bracketed names in the history, split by '|'. That is
    // why i also advances past names that are no month; a complement with fewer parts simply runs
    // out.
    QStringList partes = complemento.AsString().split('|');
    qsizetype i = 0;
    for (const QRegularExpressionMatch &achado : lugar.globalMatch(historico)) {
        const QString nome = achado.captured(1);
        if (const bool anterior = nome == "DICDATAMESANOANTERIOR"; i < partes.size() && (anterior || nome == "DICDATAMESANOATUAL")) {
            const auto mes = [&](TDateTime dia) { return FormatDateTime("mm/yyyy", IncMonth(dia, anterior ? -1 : 0)); };
            // An entry of 10/01/2024 copied to 10/03/2024 turns 12/2023 into 02/2024 where the
            // name asks for the month before. A part that does not contain the old month stays as
            // typed.
            partes[i].replace(mes(lancamento["DATALCTOCTB"].AsDateTime()), mes(data));
        }
        ++i;
    }
    return partes.join('|');
}

}

TnUtilControleLctoPadrao &ControleLctoPadrao() { return TnSingleton<TnUtilControleLctoPadrao>::GetInstance(); }
void ControleLctoPadraoDestroy() { TnSingleton<TnUtilControleLctoPadrao>::ReleaseInstance(); }

TnClientDataSet &TnUtilControleLctoPadrao::Lancamento() const
{
    if (!CdsLctoProg)
        throw Exception("O lançamento a preencher não foi informado.");
    return *CdsLctoProg;
}

// ---- the programme's rows

void TnUtilControleLctoPadrao::CarregarLctoProgramado()
{
    if (OldCodigoEmpresa != CodigoEmpresa || emUso != CodigoLctoProgramado)
        emUso.reset();
    linhas.Carregar(CodigoEmpresa, CodigoLctoProgramado, true);
    InserirLcto = false;
    // The first row counts as used from the start; VerificarSequencia relies on that.
    SeqProg = 1;
}

void TnUtilControleLctoPadrao::FecharLinhas()
{
    // An empty emUso differs from any code, even 0, so the next VerificarCarregarDados loads the
    // rows anew.
    OldCodigoEmpresa = 0;
    emUso.reset();
    linhas.Close();
}

void TnUtilControleLctoPadrao::LimparChaveOld()
{
    FecharLinhas();
    CodigoLctoProgramado = 0;
    SeqProg = 0;
}

bool TnUtilControleLctoPadrao::VerificarSequencia(bool inserindo)
{
    // Set before the rows are tested, so copies can be made without any programme.
    if (!inserindo)
        GerarPeriodo = true;
    if (!linhas.Active() || linhas.IsEmpty())
        return false;
    // With 3 rows SeqProg starts at 1: two further entries get true (3 > 1, 3 > 2), the next gets
    // false. That last question still raises SeqProg to 4, so from then on the programme no longer
    // counts as in use.
    return inserindo ? linhas.RecordCount() > SeqProg++ : linhas.RecordCount() >= SeqProg;
}

void TnUtilControleLctoPadrao::VerificarCarregarDados()
{
    if (OldCodigoEmpresa != CodigoEmpresa || emUso != CodigoLctoProgramado) {
        CarregarLctoProgramado();
        // An empty programme is not marked as loaded and is therefore read again at the next call.
        if (!linhas.IsEmpty()) {
            OldCodigoEmpresa = CodigoEmpresa;
            emUso = CodigoLctoProgramado;
        }
    } else if (linhas.RecNo() < linhas.RecordCount()) {
        // On the last row the cursor stays, and a further call fills the entry from that row
        // again.
        linhas.Next();
    }
    InserirLctoCTB();
}

void TnUtilControleLctoPadrao::TemLctoProg()
{
    VerificarCarregarDados();
    linhas.Last();
}

TnClientDataSet &TnUtilControleLctoPadrao::CurLctoProg()
{
    TemLctoProg();
    return linhas;
}

// ---- filling an entry

void TnUtilControleLctoPadrao::InserirLctoCTB()
{
    TnClientDataSet &lancamento = Lancamento();
    if (!linhas.Active())
        CarregarLctoProgramado();
    if (!lancamento.Editando())
        lancamento.Edit();

    // No account: the person keys it. Account 0: the entry keeps the one that it has.
    for (const char *lado : {"CONTACTBDEB", "CONTACTBCRED"})
        if (linhas[lado].IsNull() || linhas[lado].AsInteger() != 0)
            lancamento[lado] = linhas[lado];
    // The same tests are repeated below to lock what is written here, so the two groups have to
    // stay in step.
    if (DataLanc)
        lancamento["DATALCTOCTB"] = DataLanc;
    if (!Lote.isEmpty())
        lancamento["CODIGOLOTECTB"] = Lote;
    if (!TipoLancamento.isEmpty())
        lancamento["TIPOLANCAMENTO"] = TipoLancamento;
    if (!NumeroDOcumento.isEmpty())
        lancamento["NUMERODCTO"] = NumeroDOcumento;
    lancamento["COMPLHIST"] = linhas["COMPLHIST"];
    lancamento["CODIGOHISTCTB"] = linhas["CODIGOHISTCTB"]; // last: the entry fills in what its text names
    lancamento["VALORLCTOCTB"] = linhas["VALORLCTOCTB"].AsFloat();

    // An account of 0 is not null, so its field is locked with the account that the entry already
    // had.
    for (const char *campo : {"CONTACTBDEB", "CONTACTBCRED", "CODIGOHISTCTB"})
        Liberar(lancamento[campo], linhas[campo].IsNull());
    // With a history, the entry's own rules have said whether it takes a complement.
    if (linhas["CODIGOHISTCTB"].IsNull())
        Liberar(lancamento["COMPLHIST"], true);
    Liberar(lancamento["DATALCTOCTB"], !DataLanc);
    Liberar(lancamento["CODIGOLOTECTB"], Lote.isEmpty());
    Liberar(lancamento["TIPOLANCAMENTO"], TipoLancamento.isEmpty());
    // To be open, the document number also needs the company's setting to be 1.
    Liberar(lancamento["NUMERODCTO"], NumeroDOcumento.isEmpty() && ControleCTB().CFGEmpresaCtb()[cfgNumeroDcto].AsInteger() == 1);

    // This can throw, and by then the other fields are filled and the entry is in edition.
    const int64_t estab = EstabDaLinha();
    if (estab != 0)
        lancamento["CODIGOESTAB"] = estab;
    Liberar(lancamento["CODIGOESTAB"], estab == 0);
}

int64_t TnUtilControleLctoPadrao::EstabDaLinha()
{
    const auto exigir = [this](int64_t estab, const char *falta) {
        if (estab == 0) {
            // Closed before the throw, so that the next attempt begins with the first row instead
            // of moving on to the second.
            FecharLinhas();
            throw Exception(falta);
        }
        return estab;
    };
    switch (linhas["TIPOCODIGOESTAB"].AsInteger()) {
    case EstabInformado: return CodigoEstab; // none: that of the entry, or the person's
    case EstabSelecionado:
        return exigir(VarToIntDef(ExternalVar("gCodigoEstabAtiva")), "o Código do Estabelecimento não está selecionado no F7.");
    // A 0 is accepted here and leaves the field open, unlike the selected establishment.
    case EstabProprio: return linhas["CODIGOESTAB"].AsInteger();
    default: return 0;
    }
}

// ---- copies

void TnUtilControleLctoPadrao::GerarLancamentosPeriodo()
{
    if (!DataIni || !DataFim || !GerarPeriodo)
        return;
    try {
        const TnClientDataSet &lancamento = Lancamento();
        const int dia = DayOf(DataLanc ? DataLanc : lancamento["DATALCTOCTB"].AsDateTime());
        int64_t chave = lancamento["CHAVELCTOCTB"].AsInteger();
        ControleTransacao = {};
        // Each copy draws its own TRANSCTB from this object, so it is reset and given the company
        // before the first one.
        ControleTransacao.CodigoEmpresa = lancamento["CODIGOEMPRESA"].AsInteger();

        TnTransacao transacao;
        // With DataIni 15/01/2024 the copies begin in February. Day 31 gives 01/02 + 30 =
        // 02/03/2024, which the minimum brings back to 29/02/2024.
        for (const TnPeriodo &mes : GerarDataPeriodo(IncMonth(StartOfTheMonth(DataIni)), DataFim, nprMensal))
            Copiar(lancamento, ++chave, std::min(mes.DataInicial + (dia - 1), EndOfTheMonth(mes.DataInicial).Data()));
        transacao.Commit();
    } catch (Exception &erro) {
        erro.SetMessage("Não foi possível replicar o Lançamento para período selecionado\r\n" + erro.Message());
        throw;
    }
    // Reached once all copies are committed; after a failure GerarPeriodo stays on and the call
    // can be repeated.
    GerarPeriodo = false;
}

void TnUtilControleLctoPadrao::Copiar(const TnClientDataSet &lancamento, int64_t chave, TDateTime data)
{
    // Names and values are matched by position, so both lists must grow together.
    QStringList colunas{"CHAVELCTOCTB", "DATALCTOCTB", "TRANSCTB"};
    VariantList valores{chave, data, ControleTransacao.PegarProximo()};
    for (const char *lado : {"CONTACTBDEB", "CONTACTBCRED"}) {
        const int64_t conta = lancamento[lado].AsInteger();
        colunas << lado;
        // An account of 0 is stored as null.
        valores.push_back(conta ? Variant(conta) : Variant());
    }
    // Taken from the row on which the cursor stands. Without rows it is empty, and
    // ComplementoNoMes goes by the history.
    const QString padrao = linhas.Active() && !linhas.IsEmpty() ? linhas["COMPLHIST"].AsString() : QString();
    for (const char *coluna : {"CODIGOEMPRESA", "CODIGOLCTOPROG", "CODIGOESTAB", "CODIGOLOTECTB", "TIPOLANCAMENTO", "NUMERODCTO",
                               "CODIGOORIGLCTOCTB", "CODIGOHISTCTB", "COMPLHIST", "VALORLCTOCTB", "LCTOCONCILDEB", "LCTOCONCILCRED",
                               "CODIGOUSUARIO", "DATAHORALCTOCTB", "CHAVEORIGEM", "ORIGEMDADO", "CODIGOESTABORI"}) {
        colunas << coluna;
        valores.push_back(coluna == QString("COMPLHIST") ? ComplementoNoMes(lancamento, data, padrao) : lancamento[coluna].AsVariant());
    }
    InsertRegistro("LCTOCTB", colunas.join(", "), valores);
}

}
