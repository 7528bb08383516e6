/*
 * Groups cash book rows into movements and imports each movement as one transaction. Four passes
 * run inside a single database transaction: rows without a key, then keys starting with CR, NF and
 * TRANSF. Each pass gives Percorrer a condition and three steps, for the start, the row and the
 * end, which fill the pass's importer and run it. Percorrer then writes the resulting code back to
 * CAIXA.CODIGOACERTO, and that code keeps the rows out of a later run while its FPRACERTO row
 * exists. Keys starting with CP match none of the conditions.
 */
#include "nFinMigracaoFpr.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nFinIntegracaoFpr.h"
#include "nFprUtilFinanceiro.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nFinIntegracaoFpr;
using namespace nFprTipos;

namespace nFinMigracaoFpr {

struct TnMapCaixa : TnMapa {
    N_CAMPO(CODIGOESCRIT);
    N_CAMPO(SEQLCTO);
    N_CAMPO(DATALCTO);
    N_CAMPO(CODIGOCAIXAPLANO);
    N_CAMPO(DESPESARECEITA);
    N_CAMPO(VALORCAIXA);
    N_CAMPO(OBSERVCAIXA);
    N_CAMPO(CHAVERELAC);
    // Alias from the query in Percorrer: the account behind the row's cash account, null where the
    // left join finds no cash account.
    N_CAMPO(CODIGOCAIXAPLANOCAIXACONTA);
};

namespace {

constexpr int Despesa = -1, Receita = 1;

/// Positions count from 1, both included.
QString Trecho(const QString &chave, int de, int ate) { return chave.mid(de - 1, ate - de + 1); }
// Blanks around the digits are dropped. Text that is not a number, or a key too short to reach the
// range, gives 0.
int64_t Numero(const QString &chave, int de, int ate) { return Trim(Trecho(chave, de, ate)).toLongLong(); }

// Percorrer calls this for the first row of a movement, so office and date are those of its lowest
// SEQLCTO; differing dates on later rows are not carried over.
void Iniciar(TnFinImportacaoFpr &importacao, const TnMapCaixa &caixa, TTipoAcerto tipo, TFinalidadeAcerto finalidade)
{
    importacao.CODIGOESCRIT = caixa.CODIGOESCRIT.AsInteger();
    importacao.DataTransacao = caixa.DATALCTO.AsDateTime();
    importacao.Tipo = tipo;
    importacao.Finalidade = finalidade;
}

/// The row's account against that of its cash account.
void AddPartida(TnFinImportacaoFprCaixa &importacao, const TnMapCaixa &caixa, const QString &obs)
{
    // The two sides carry opposite signs and the same value: a row of -1 over 100 adds an origin
    // of -1 and a destination of 1, both over 100.
    const int64_t sentido = caixa.DESPESARECEITA.AsInteger();
    importacao.AddContaOrigem(sentido, caixa.CODIGOCAIXAPLANO.AsInteger(), caixa.VALORCAIXA.AsFloat(), obs);
    importacao.AddContaDestino(sentido == Despesa ? Receita : Despesa, caixa.CODIGOCAIXAPLANOCAIXACONTA.AsInteger(),
                               caixa.VALORCAIXA.AsFloat(), obs);
}

int64_t Importar(TnFinImportacaoFprCaixa &importacao)
{
    // The code is asked for after the import; Percorrer takes a 0 as nothing to mark.
    importacao.Importar();
    return importacao.CodigoTransacao();
}

QString MontarObservCaixaCR(const TChaveRelacCR &chave, const TnMapCaixa &caixa)
{
    const Variant recebida = PegarValorCampo(
        "CONTARECEBIDA B "
        "left join CONTARECEBER R on R.CODIGOESCRIT = B.CODIGOESCRIT and R.NUMERODCTOCR = B.NUMERODCTOCR "
        "left join CLIENTE C on C.CODIGOCLIENTE = R.CODIGOCLIENTE",
        "B.SEQCR, B.DESCONTORCTOCR, C.RAZAOSOCIALCLIENTE", "B.CODIGOESCRIT = :ESCRIT and B.NUMERODCTOCR = :DOCUMENTO and B.SEQCR = :SEQ",
        {caixa.CODIGOESCRIT.AsInteger(), chave.FNumeroDcto, chave.FSequencia});
    // Null means that the receipt was not found. The entry then gets an empty text, and the row's
    // own remark is dropped as well.
    if (recebida[0].IsNull())
        return {};
    // Equality with the receipt's discount is what decides: with a discount of 50, a row over 50
    // reads "Pago Doc." and a row over 950 "Recebido Doc.".
    const bool ehDesconto = !recebida[1].IsNull() && recebida[1].AsFloat() == caixa.VALORCAIXA.AsFloat();
    const QString obs = caixa.OBSERVCAIXA.AsString();
    return (ehDesconto ? "Pago Doc. " : "Recebido Doc. ") + chave.FNumeroDcto + TemDados(" de ", recebida[2].AsString())
        + (Trim(obs).isEmpty() ? QString() : " - " + obs);
}

}

void TChaveRelac::Ler(const QString &chaveRelacStr)
{
    FChaveRelacStr = chaveRelacStr;
    // The two letters fill positions 1 and 2, so a key starting "CR0012" gives office 12.
    FCodigoEscrit = Numero(chaveRelacStr, 3, 6);
}

void TChaveRelacCR::Ler(const QString &chave)
{
    TChaveRelac::Ler(chave);
    // Fifteen positions, trimmed because the number is compared with NUMERODCTOCR and shown in the
    // remark.
    FNumeroDcto = Trim(Trecho(chave, 7, 21));
    FSequencia = Numero(chave, 22, 25);
}

void TChaveRelacNF::Ler(const QString &chave)
{
    TChaveRelac::Ler(chave);
    // Not trimmed, unlike the document numbers: padding blanks stay part of the series.
    FSerieNS = Trecho(chave, 7, 10);
    FNumeroNS = Numero(chave, 11, 21);
    FSequencia = Numero(chave, 22, 30);
}

void TChaveRelacCP::Ler(const QString &chave)
{
    TChaveRelac::Ler(chave);
    // The person takes positions 7 to 14, which moves the document to 15, where a CR key has it at
    // 7.
    FCodigoPessoa = Numero(chave, 7, 14);
    FNumeroDcto = Trim(Trecho(chave, 15, 29));
    FSequencia = Numero(chave, 30, 33);
}

TnFinMigracaoFpr::TnFinMigracaoFpr(TnDMPowerParam &processo) : TnFinMigracaoFpr(processo.Progresso()) {}

void TnFinMigracaoFpr::MigrarDadosCaixa()
{
    // Commit is reached when all four passes have ended without an exception. The conditions of
    // the passes exclude one another, so no row is imported twice.
    TnTransacao transacao;
    MigrarManuais();
    MigrarRecebimentos();
    MigrarNotas();
    MigrarTransferencias();
    transacao.Commit();
}

void TnFinMigracaoFpr::Percorrer(const QString &condicao, const QString &caption, const TnPasso &iniciar, const TnPasso &linha,
                                 const std::function<int64_t()> &concluir)
{
    // A row without CODIGOACERTO, or with one whose settlement is gone, qualifies. The order
    // matters: the loop below recognises a movement by neighbouring rows, so key and office must
    // come first.
    const auto linhas = ExecutarSQL("select C.*, K.CODIGOCAIXAPLANO CODIGOCAIXAPLANOCAIXACONTA from CAIXA C "
                                    "left join CAIXACONTA K on K.CODIGOCAIXACONTA = C.CODIGOCAIXACONTA "
                                    "where not exists (select 1 from FPRACERTO A where A.CODIGOESCRIT = C.CODIGOESCRIT "
                                    "and A.CODIGOACERTO = C.CODIGOACERTO) and "
                                    + condicao + " order by C.CHAVERELAC, C.CODIGOESCRIT, C.SEQLCTO");
    if (linhas->IsEmpty())
        return;
    // Runs on every way out, including an exception from one of the steps.
    const auto fim = qScopeGuard([this] { progresso.SetProgressoVisivel(0); });
    progresso.SetProgressoVisivel(2);
    progresso.ConfigurarProgressoTotal(*linhas, caption);
    const auto &caixa = linhas->PegarMapper<TnMapCaixa>();
    TnSQLPreparado marcar = nDMConexao.Preparar("update CAIXA set CODIGOACERTO = ? where CODIGOESCRIT = ? and SEQLCTO = ?");
    while (!linhas->Eof()) {
        // Built before the inner loop moves on, so that an error names the first row of its
        // movement and not the row after it.
        const QString qual =
            QString("Lançamento %1 de %2, da empresa %3.")
                .arg(caixa.SEQLCTO.AsString(), FormatDateTime("dd/mm/yyyy", caixa.DATALCTO.AsDateTime()), caixa.CODIGOESCRIT.AsString());
        // Key and office are copied because caixa follows the current row, which has already left
        // the movement when they are needed for the last time.
        const QString chave = Trim(caixa.CHAVERELAC.AsString());
        const int64_t escritorio = caixa.CODIGOESCRIT.AsInteger();
        std::vector<int64_t> lancamentos;
        iniciar(caixa);
        // At least one row is taken. With an empty key the loop stops after it, so each manual
        // entry is a movement of its own; three rows sharing a key and an office become one
        // movement.
        do {
            linha(caixa);
            lancamentos.push_back(caixa.SEQLCTO.AsInteger());
            progresso.IncProgressoTotal();
            linhas->Next();
        } while (!linhas->Eof() && !chave.isEmpty() && Trim(caixa.CHAVERELAC.AsString()) == chave
                 && caixa.CODIGOESCRIT.AsInteger() == escritorio);
        int64_t acerto = 0;
        try {
            acerto = concluir();
        } catch (const EAbort &) {
            // An abort passes on unchanged, without the row's description.
            throw;
        } catch (const Exception &erro) { // it stops them all: somebody has to find it
            throw Exception(erro.Message() + '\n' + qual);
        }
        // With 0 the rows keep their old CODIGOACERTO and are found again by the next run.
        if (acerto != 0)
            for (const int64_t lancamento : lancamentos)
                marcar.Params({acerto, escritorio, lancamento}).Executar();
    }
}

void TnFinMigracaoFpr::MigrarManuais()
{
    TnFinImportacaoFprCaixa importacao;
    Percorrer(
        "coalesce(C.CHAVERELAC, '') = ''", "Importando lançamentos manuais do caixa...",
        [&](const TnMapCaixa &caixa) { Iniciar(importacao, caixa, taTransacao, faMovimentacao); },
        [&](const TnMapCaixa &caixa) { AddPartida(importacao, caixa, caixa.OBSERVCAIXA.AsString()); },
        [&] { return Importar(importacao); });
}

void TnFinMigracaoFpr::MigrarRecebimentos()
{
    TnFinImportacaoFprCaixaRecebimento importacao;
    // Shared by the three steps: the start reads the key, the row step uses it for the remark and
    // the end for the message.
    TChaveRelacCR chave;
    const auto iniciar = [&](const TnMapCaixa &caixa) {
        chave.Ler(caixa.CHAVERELAC.AsString());
        Iniciar(importacao, caixa, taIntegracaoFaturamento, faReceber);
        importacao.NumeroDcto = chave.FNumeroDcto;
        importacao.Seq = chave.FSequencia;
    };
    Percorrer(
        "C.CHAVERELAC like 'CR%'", "Importando registros de caixa relativos recebimentos gerais...", iniciar,
        [&](const TnMapCaixa &caixa) { AddPartida(importacao, caixa, MontarObservCaixaCR(chave, caixa)); },
        [&] {
            nFprUtilFinanceiro::ComMensagem(chave.FChaveRelacStr, [&] { importacao.Importar(); });
            return importacao.CodigoTransacao();
        });
}

void TnFinMigracaoFpr::MigrarNotas()
{
    TnFinImportacaoFprNF importacao;
    const auto iniciar = [&](const TnMapCaixa &caixa) {
        // Local, as the start alone needs it; the sequence in the key is not handed to the
        // importer.
        TChaveRelacNF chave;
        chave.Ler(caixa.CHAVERELAC.AsString());
        Iniciar(importacao, caixa, taIntegracaoFaturamento, faMovimentacao);
        importacao.SERIENS = chave.FSerieNS;
        importacao.NUMERONS = chave.FNumeroNS;
    };
    Percorrer(
        "C.CHAVERELAC like 'NF%'", "Importando registros de caixa relativos recebimentos de notas fiscais à vista...", iniciar,
        [&](const TnMapCaixa &caixa) { AddPartida(importacao, caixa, caixa.OBSERVCAIXA.AsString()); },
        [&] { return Importar(importacao); });
}

void TnFinMigracaoFpr::MigrarTransferencias()
{
    TnFinImportacaoFprCaixa importacao;
    // Both sides are cash accounts here, so CODIGOCAIXAPLANO plays no part. For a transfer of 200,
    // the row of -1 adds the origin, 1 over 200, and its counterpart the destination, -1 over 200.
    // Those are the signs AddPartida gives to the cash account too.
    const auto linha = [&](const TnMapCaixa &caixa) {
        const int64_t conta = caixa.CODIGOCAIXAPLANOCAIXACONTA.AsInteger();
        if (caixa.DESPESARECEITA.AsInteger() == Despesa)
            importacao.AddContaOrigem(Receita, conta, caixa.VALORCAIXA.AsFloat(), caixa.OBSERVCAIXA.AsString());
        else
            importacao.AddContaDestino(Despesa, conta, caixa.VALORCAIXA.AsFloat(), caixa.OBSERVCAIXA.AsString());
    };
    // The rows of one transfer must share key and office, or they end up in separate transactions.
    Percorrer(
        "C.CHAVERELAC like 'TRANSF%'", "Importando registros de caixa relativos a transfências...",
        [&](const TnMapCaixa &caixa) { Iniciar(importacao, caixa, taTransacao, faMovimentacao); }, linha,
        [&] { return Importar(importacao); });
}

}
