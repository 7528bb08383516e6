// The posting process: rows that wait in the work tables, and rows that come back from the database.
#include "nDPContabiliza_U.h"
#include "nTransacao.h"
#include <QScopeGuard>

using namespace nDMLctoCtb_U;
using namespace nRegistrosLcto;

namespace nDPContabiliza_U {
namespace {

// Moves posting rows between the keying modules in memory and the database. Unfinished rows are
// parked in LCTOTMPCTB with their cost centre splits in LCTOTMPGER, and SEQ ties a split to its
// row. Parked rows belong to a company, an origin and one generator, so a run replaces its own
// without touching another generator's. They come back either as they stand, or by generating the
// rows afresh and copying what was typed into those that match. Entries already stored in LCTOCTB
// and LCTOGER are loaded into the same modules.
constexpr char DoGerador[] = "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE and ORIGEMREG = :ORIGEMREG";

/// Under the next number that no other generator of the origin has; `seq` becomes that number.
void Estacionar(const TMapLctoCtb &lcto, const QString &origemReg, int64_t &seq)
{
    // `++seq` is evaluated before the insert, so each failed attempt moves the number on. With
    // `seq` at 0 and numbers 1 and 2 held by other generators, two inserts break the key and the
    // third stores the row under 3.
    constexpr int Tentativas = 11;
    for (int tentativa = 1;; ++tentativa) {
        try {
            InsertRegistro(
                "LCTOTMPCTB",
                "CODIGOEMPRESA, CHAVEORIGEM, SEQ, CONTACTBDEB, CONTACTBCRED, CODIGOHISTCTB, COMPLHIST, VALORLCTOCTB, ORIGEMDADO, "
                "ORIGEMREG, TRANSCTB, CODIGOESTAB",
                {lcto.CodigoEmpresa.AsVariant(), lcto.ChaveOrigem.AsString(), ++seq, OuNulo(lcto.ContaCtbDeb.AsInteger()),
                 OuNulo(lcto.ContaCtbCred.AsInteger()), lcto.CodigoHistCtb.AsVariant(), lcto.ComplHist.AsVariant(),
                 lcto.ValorLctoCtb.AsVariant(), lcto.OrigemDado.AsVariant(), origemReg, OuNulo(lcto.TransCtb.AsInteger()),
                 lcto.CodigoEstab.AsVariant()});
            return;
        } catch (const Exception &erro) {
            // Only a key violation is worth another number. The eleventh one for the same row ends
            // the search.
            if (ErroBanco(erro) != neKeyViolation || tentativa == Tentativas)
                throw Exception("Impossível gravar todos os lançamentos não automáticos devido ao grande número destes gerados pela "
                                "tabela contábil.\r\n"
                                + erro.Message());
        }
    }
}

}

void TnDPContabiliza::GravarTemp()
{
    DMLcto().nClientDataSet.CheckBrowseMode();
    TnClientDataSet linhas;
    linhas.CloneCursor(DMLcto().nClientDataSet);
    // Brings the rows of one origin together. The loop clears an origin whenever it changes, so an
    // origin met a second time would lose the rows just parked for it.
    linhas.SetIndexFieldNames("CODIGOEMPRESA;CHAVEORIGEM");
    const TMapLctoCtb &lcto = linhas.PegarMapper<TMapLctoCtb>();
    const auto gerenciais = DMLctoGer().PorLancamento();
    const QString origemReg = GetOrigemReg();
    try {
        TnTransacao transacao;
        std::optional<std::pair<int64_t, QString>> anterior;
        int64_t seq = 0;
        for (linhas.First(); !linhas.Eof(); linhas.Next()) {
            // `anterior` is empty before the first row and so differs from any origin. For the
            // origins A, A, B the delete runs at rows 1 and 3; without rows it doesn't run, and
            // what was parked stays.
            if (const std::pair origem{lcto.CodigoEmpresa.AsInteger(), lcto.ChaveOrigem.AsString()};
                std::exchange(anterior, origem) != origem) {
                LimpaRegistro("LCTOTMPCTB", DoGerador, {origem.first, origem.second, origemReg});
                seq = 0;
            }
            Estacionar(lcto, origemReg, seq);
            // The splits are found by the row's key in memory but stored under `seq`, the number
            // the row has just been parked with, which may differ from its own Seq.
            for (const TnRecLctoGer &parte : gerenciais.De(lcto.Chave()))
                InsertRegistro("LCTOTMPGER", "CODIGOEMPRESA, CHAVEORIGEM, SEQ, CODIGOCENTROCUSTO, NATURLCTOCTB, VALORLCTOGER, ORIGEMDADO",
                               {parte.CodigoEmpresa, parte.ChaveOrigem, seq, parte.CodigoCentroCusto, parte.NaturLctoCtb,
                                parte.ValorLctoGer, parte.OrigemDado});
        }
        transacao.Commit();
    } catch (const Exception &erro) {
        throw Exception("Contabilização Cancelada! Não foi possível gravar os lançamentos contábeis no banco de dados "
                        "(Tabela: LCTOTMPCTB e LCTOTMPGER).\r\n"
                        + erro.Message());
    }
}

// ---- loading

bool TnDPContabiliza::UsaGerencial(int64_t estab)
{
    auto *controle = GetControleEstab();
    return controle && controle->UsaGerencial(CodigoEmpresa, estab);
}

TnRecLctoCtb TnDPContabiliza::LerLancamento(const TnClientDataSet &linha, int64_t seq)
{
    // A row with establishment 0 takes that of the run. The run's establishment is noted as
    // CodigoEstabOri only when the row has another: in a run for 1, a row with 3 gives 3 and 1,
    // while a row with 0 or 1 gives 1 and 0.
    const int64_t estab = linha["CODIGOESTAB"].AsInteger();
    return {.CodigoEmpresa = CodigoEmpresa,
            .ChaveOrigem = GetChaveOrigem(),
            .Seq = seq,
            .CodigoEstab = estab != 0 ? estab : CodigoEstab,
            .DataLctoCtb = GetDataParam(),
            .CodigoOrigLctoCtb = GetCodigoOrigem(),
            .ContaCtbDeb = linha["CONTACTBDEB"].AsInteger(),
            .ContaCtbCred = linha["CONTACTBCRED"].AsInteger(),
            .CodigoHistCtb = linha["CODIGOHISTCTB"].AsInteger(),
            .ComplHist = linha["COMPLHIST"].AsString(),
            .ValorLctoCtb = linha["VALORLCTOCTB"].AsFloat(),
            .OrigemDado = linha["ORIGEMDADO"].AsInteger(),
            .CodigoEstabOri = estab != 0 && estab != CodigoEstab ? CodigoEstab : 0};
}

// Starts at the row where `linhas` stands and doesn't rewind, so the caller has to put it on the
// first one. With `seq` given, the SEQ column isn't read.
void TnDPContabiliza::CarregarGerenciais(TnClientDataSet &linhas, std::optional<int64_t> seq)
{
    for (; !linhas.Eof(); linhas.Next())
        InserirLctoGer({CodigoEmpresa, GetChaveOrigem(), seq ? *seq : linhas["SEQ"].AsInteger(), linhas["CODIGOCENTROCUSTO"].AsInteger(),
                        linhas["NATURLCTOCTB"].AsInteger(), linhas["VALORLCTOGER"].AsFloat(), linhas["ORIGEMDADO"].AsInteger()});
}

bool TnDPContabiliza::CarregarTemp()
{
    const auto linhas = ExecutarSQL(QString("select * from LCTOTMPCTB where %1 order by SEQ").arg(DoGerador),
                                    {CodigoEmpresa, GetChaveOrigem(), GetOrigemReg()});
    if (linhas->IsEmpty())
        return false;
    // The rows are a transaction of their own.
    TnDMLctoCtb &modulo = DMLcto();
    // Both exchanges happen here, when the guard is built, and the guard puts the old values back
    // on every way out, an exception included.
    const auto fim = qScopeGuard([&, aberta = std::exchange(modulo.Aberta, {}), manual = std::exchange(modulo.CtrlTransacaoManual, false)] {
        modulo.Aberta = aberta;
        modulo.CtrlTransacaoManual = manual;
    });
    for (; !linhas->Eof(); linhas->Next()) {
        TnRecLctoCtb lancamento = LerLancamento(*linhas, linhas->FieldByName("SEQ").AsInteger());
        lancamento.NumeroDcto = linhas->FieldByName("ORIGEMREG").AsString();
        lancamento.TransCtb = linhas->FieldByName("TRANSCTB").AsInteger();
        InserirLcto(lancamento);
    }
    // No sequence is passed, so each split keeps its own SEQ. That fits because the rows above
    // also kept theirs from the work table.
    if (UsaGerencial(CodigoEstab))
        CarregarGerenciais(*ExecutarSQL("select * from LCTOTMPGER where CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE",
                                        {CodigoEmpresa, GetChaveOrigem()}));
    return true;
}

void TnDPContabiliza::GuardarDigitados()
{
    bool digitou = false;
    // One typed row is enough to park them all, the generated ones too.
    DMLcto().nClientDataSet.EmTodas([&] { digitou |= DMLcto().Lcto.OrigemDado.AsInteger() == odDigitado; });
    if (digitou)
        GravarTemp();
}

void TnDPContabiliza::GerarERetomar()
{
    const VariantList doGerador = {CodigoEmpresa, GetChaveOrigem(), GetOrigemReg()};
    const auto digitadas = ExecutarSQL(QString("select * from LCTOTMPCTB where %1 order by SEQ").arg(DoGerador), doGerador);
    if (digitadas->IsEmpty())
        return GerarLcto();
    // Set after the test for emptiness, so parked rows that nobody typed still go through the
    // delete below; they just have nothing to give back.
    digitadas->SetFilter(QString("ORIGEMDADO = %1").arg(int(odDigitado)));
    digitadas->SetFiltered(true);
    // Rows and splits are both read before the delete, as the matching below works from these
    // copies.
    const auto partes =
        ExecutarSQL("select * from LCTOTMPGER where CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE", {CodigoEmpresa, GetChaveOrigem()});
    LimpaRegistro("LCTOTMPCTB", DoGerador, doGerador); // or their splits would be given to every new row
    GerarLcto();
    if (digitadas->IsEmpty())
        return;

    TnClientDataSet &linhas = DMLcto().SemRegras(), &antiga = *digitadas;
    const TMapLctoCtb &lcto = linhas.PegarMapper<TMapLctoCtb>();
    // Compares the current row of both cursors. Only what the new row has fixed must agree; an
    // open side or value accepts anything. If its debit is open, its credit fixed at 0 and its
    // value fixed at 80, a parked 100/0 for 80 fits, but 100/0 for 90 doesn't.
    const auto serve = [&] {
        return std::ranges::all_of(std::array{ldDebito, ldCredito},
                                   [&](int lado) {
                                       return lcto.ContaFixa(lado).AsInteger() == 0
                                           || lcto.Conta(lado).AsInteger() == antiga[lcto.Conta(lado).FieldName].AsInteger();
                                   })
            && (lcto.ValorLctoCtbFixo.AsInteger() == 0 || lcto.ValorLctoCtb.AsFloat() == antiga["VALORLCTOCTB"].AsFloat());
    };
    // Each parked row is given back once. When two new rows accept the same parked ones, the first
    // takes the lowest SEQ and the second the next.
    std::set<int64_t> usadas;
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        if (lcto.Informar.AsInteger() != ifInformar)
            continue;
        for (antiga.First(); !antiga.Eof() && (usadas.contains(antiga["SEQ"].AsInteger()) || !serve()); antiga.Next())
            ;
        // Nothing fits, so the row stays as it was generated and will be asked for again.
        if (antiga.Eof())
            continue;
        TnEdicao edicao(linhas);
        // Seq, Informar and the fixed marks remain those of the new row. OrigemDado comes along,
        // so the row counts as typed and GuardarDigitados would park it again.
        for (TField *campo : {&lcto.ContaCtbDeb.Field(), &lcto.ContaCtbCred.Field(), &lcto.CodigoHistCtb.Field(), &lcto.ComplHist.Field(),
                              &lcto.ValorLctoCtb.Field(), &lcto.OrigemDado.Field()})
            *campo = antiga[campo->FieldName];
        edicao.Post();

        const int64_t seq = antiga["SEQ"].AsInteger();
        usadas.insert(seq);
        partes->SetFilter(QString("SEQ = %1").arg(seq));
        partes->SetFiltered(true);
        partes->First();
        // The new row may have got splits when it was generated, and they would add to the typed
        // ones. The parked splits then move to the new number: those of SEQ 4 go to row 2 if that
        // is the row they matched.
        for (const int lado : {ldDebito, ldCredito})
            DMLctoGer().Excluir(lcto.Chave(), lado);
        CarregarGerenciais(*partes, lcto.Seq.AsInteger());
    }
}

bool TnDPContabiliza::CarregarLctoDB()
{
    const auto linhas =
        ExecutarSQL("select * from LCTOCTB where CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE order by CHAVELCTOCTB + 0",
                    {CodigoEmpresa, GetChaveOrigem()}); // "+ 0": or the whole company is walked by its key
    TnDMLctoCtb &modulo = DMLcto();
    const auto fim = qScopeGuard([&, manual = std::exchange(modulo.CtrlTransacaoManual, false)] { modulo.CtrlTransacaoManual = manual; });
    for (; !linhas->Eof(); linhas->Next()) {
        // Numbers the entries 1, 2, 3 by their place in the result, and the splits below get the
        // same number.
        TnRecLctoCtb lancamento = LerLancamento(*linhas, linhas->RecNo());
        lancamento.Informar = ifGravado;
        lancamento.NumeroDcto = linhas->FieldByName("NUMERODCTO").AsString();
        InserirLcto(lancamento);
        if (UsaGerencial(lancamento.CodigoEstab))
            CarregarGerenciais(*ExecutarSQL("select * from LCTOGER where CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE",
                                            {CodigoEmpresa, linhas->FieldByName("CHAVELCTOCTB").AsInteger()}),
                               lancamento.Seq);
    }
    // The cursor is at the end by now, but IsEmpty asks whether there are rows at all, not where
    // it stands.
    return !linhas->IsEmpty();
}

}
