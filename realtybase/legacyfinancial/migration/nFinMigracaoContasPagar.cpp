/*
 * Carries the old accounts payable and their payments over to the FPR tables, inside one database
 * transaction. Documents that are found there already are left out; the others get a header with a
 * single title. Their payments are sorted into two lists: listaTitulos is settled by the
 * integration and moves money, while listaTitulosSomenteBaixa only writes titles off. Both lists
 * are filled for the whole run before Liquidar and then GerarPagamentosTitulosSemContasOrigem work
 * them off. With MigrarSomenteRestantes the source is the BACKUP tables, and a log of what was
 * made is written to a file.
 */
#include "nFinMigracaoContasPagar.h"
#include "nCodigoOuNulo.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFinIntegracaoFpr.h"
#include "nFinMigracaoPessoas.h"
#include "nFprBaixaTitulo.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

using namespace nFinIntegracaoTitulos;
using namespace nFprTipos;

namespace nFinMigracaoContasPagar {

// The fields follow the result of SQLContas, so person name, tax number and CONTA come from its
// joins and not from the table of documents.
struct TMapCP : TnMapa {
    N_CAMPO(CODIGOESCRIT);
    N_CAMPO(CODIGOPESSOA);
    N_CAMPO(NUMERODCTOCP);
    N_CAMPO(DATAEMISSAOCP);
    N_CAMPO(DATAVCTOCP);
    N_CAMPO(VALORCP);
    N_CAMPO(OBSERVCP);
    N_CAMPO(NOMEPESSOA);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(CONTA); ///< its own, else that of its first payment, else the office's

    // The bar is removed because it separates columns in the log. It goes before the cut, so the
    // text uses the full length. JaImportada compares with this same form, so a change here makes
    // documents imported earlier look new.
    QString Complemento() const { return OBSERVCP.AsString().remove(u'|').left(TamanhoComplemento); }
    QString Chave() const
    {
        return QString("CODIGOESCRIT: %1; NUMERODCTOCP: %2; CODIGOPESSOA: %3")
            .arg(CODIGOESCRIT.AsString(), NUMERODCTOCP.AsString(), CODIGOPESSOA.AsString());
    }
};

namespace {

// Parcela serves both as the instalment number and as the code of the single title within its
// document.
constexpr int OutroDocumento = 99, Parcela = 1;
constexpr char Quebra[] = "\r\n";

// The first argument is the table of documents, the second that of payments. Only the first
// payment by SEQCP is looked at: if it has no account, the office's is taken even when a second
// payment has one. Documents without a person drop out at the inner join; those of an office
// without settings stay, and may end up with a null CONTA.
constexpr char SQLContas[] = R"(
    select C.*, P.NOMEPESSOA, P.INSCRFEDERAL,
        coalesce(C.CODIGOCAIXAPLANO,
                 (select G.CODIGOCAIXAPLANOCP from %2 G
                  where G.CODIGOESCRIT = C.CODIGOESCRIT and G.CODIGOPESSOA = C.CODIGOPESSOA and G.NUMERODCTOCP = C.NUMERODCTOCP
                  order by G.SEQCP {LIMIT(1)}),
                 E.CODIGOCAIXAPLANOPGTO) CONTA
    from %1 C
        join PESSOA P on P.CODIGOPESSOA = C.CODIGOPESSOA
        left join CFGESCRITORIO E on E.CODIGOESCRIT = C.CODIGOESCRIT
    order by C.CODIGOESCRIT, C.CODIGOPESSOA, C.NUMERODCTOCP)";

// Fine, interest and discount use the payment's own account, or else the office's. The left joins
// keep payments whose accounts are missing, so that ContaQueFalta can name them. The order by
// SEQCP matters to LerPagamentos, which adds the payments up in turn.
constexpr char SQLPagamentos[] = R"(
    select G.*, K.CODIGOCAIXAPLANO CODIGOCAIXAPLANODEST,
        coalesce(G.CODIGOCAIXAPLANOCPMULTA, E.CODIGOCAIXAPLANOPGTOMULTA) CONTAMULTA,
        coalesce(G.CODIGOCAIXAPLANOCPJURO, E.CODIGOCAIXAPLANOPGTOJURO) CONTAJURO,
        coalesce(G.CODIGOCAIXAPLANOCPDCTO, E.CODIGOCAIXAPLANOPGTODCTO) CONTADESCONTO
    from %1 G
        left join CAIXACONTA K on K.CODIGOCAIXACONTA = G.CODIGOCAIXACONTA
        left join CFGESCRITORIO E on E.CODIGOESCRIT = G.CODIGOESCRIT
    where G.CODIGOESCRIT = :ESCRIT and G.CODIGOPESSOA = :PESSOA and G.NUMERODCTOCP = :DOCUMENTO
    order by G.SEQCP)";

// Recognises a migrated document by its values, since the new header doesn't keep the old key. The
// fixed conditions mirror what GravarDocumento writes, such as one instalment and document type
// 99, so both have to change together. The person is compared by tax number because the new tables
// have their own person codes.
bool JaImportada(const TMapCP &cp)
{
    TFieldsWhere onde;
    for (const auto &[coluna, campo] : {std::pair{"C.CODIGOESCRIT", &cp.CODIGOESCRIT},
                                        {"C.DESCRTIPODOCCAB", &cp.NUMERODCTOCP},
                                        {"C.DATALANCAMENTOPAGCAB", &cp.DATAEMISSAOCP},
                                        {"C.VALORPAGCAB", &cp.VALORCP},
                                        {"C.DATAVENCTOPAGCAB", &cp.DATAVCTOCP},
                                        {"P.INSCFEDERAL", &cp.INSCRFEDERAL}})
        onde.Add(coluna, campo->AsVariant());
    // Without an account of its own the document was stored under one that a person chose, which
    // can't be known here, so the account is left out of the comparison.
    if (cp.CONTA.AsInteger() != 0)
        onde.Add("C.CODIGOCONTA", cp.CONTA.AsVariant());
    const auto iguais = ExecutarSQL(
        "select C.HISTORICOCAIXACAB from FPRCONTAPAGARCAB C left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN "
        "where C.PARCELASCAB = 1 and C.TIPOVENCTOCAB = 0 and C.TIPODOCCAB = 99 and C.CODIGOHISTCTB is null and "
            + onde.Condicao,
        onde.Valores);
    // The text is compared here rather than in the query because the bars have to be taken out of
    // the stored one as well.
    for (; !iguais->Eof(); iguais->Next())
        if (iguais->Fields(0).AsString().remove(u'|') == cp.Complemento())
            return true;
    return false;
}

// Finds the stored cheque of a payment by office, bank account and number. It answers nothing when
// the payment has no cheque number or no row matches; of several matches the one with the lowest
// code is taken.
std::optional<nLocEntidadePagamento::TCheque> LerCheque(const TnClientDataSet &pagamento)
{
    if (pagamento["NUMEROCHEQUEEMITIDO"].IsNull())
        return {};
    const auto cheques = ExecutarSQL(
        "select * from FPRCHEQUE where CODIGOESCRIT = :ESCRIT and CODIGOCONTABANC = :CONTA and NUMEROCHEQUE = :NUMERO "
        "order by CODIGOCHEQUE",
        {pagamento["CODIGOESCRIT"].AsVariant(), pagamento["CODIGOCAIXACONTA"].AsVariant(), pagamento["NUMEROCHEQUEEMITIDO"].AsVariant()});
    const TnClientDataSet &c = *cheques;
    if (c.IsEmpty())
        return {};
    return {{.CodigoEscrit = c["CODIGOESCRIT"].AsInteger(),
             .CodigoBanco = c["CODIGOBANCO"].AsInteger(),
             .CodigoAgenciaBancaria = c["CODIGOAGENCIABANC"].AsInteger(),
             .CodigoContaBanc = c["CODIGOCONTABANC"].AsInteger(),
             .CodigoCheque = c["CODIGOCHEQUE"].AsInteger(),
             .DataEmissao = c["DATAEMISSAO"].AsDateTime(),
             .Nominal = c["NOMINAL"].AsString(),
             .NumeroCheque = c["NUMEROCHEQUE"].AsString(),
             .Valor = c["VALOR"].AsFloat(),
             .NrContaBanc = c["NRCONTABANC"].IsNull() ? "0" : c["NRCONTABANC"].AsString(),
             .DGContaBanc = c["DGCONTABANC"].AsString(),
             .StatusCheque = TStatusCheque(c["STATUSCHEQUE"].AsInteger())}};
}

// Starts from a copy of the document's title and replaces what belongs to the payment. Fields that
// aren't set here, such as the person and the header code, stay those of the document.
TnTituloFin LerPagamento(const TnClientDataSet &p, TnTituloFin titulo)
{
    titulo.DataLcto = p["DATAPGTOCP"].AsDateTime();
    titulo.FObservacao = p["OBSERVPGTO"].AsString();
    // The payment's own account wins; the document's stays when the payment has none.
    titulo.CodigoConta = VarToIntDef(p["CODIGOCAIXAPLANOCP"].AsVariant(), titulo.CodigoConta);
    titulo.Multa = p["MULTAPGTOCP"].AsFloat();
    titulo.Juro = p["JUROPGTOCP"].AsFloat();
    titulo.Desconto = p["DESCONTOPGTOCP"].AsFloat();
    // The discount is added back because it reduces the title too: 95.00 paid with 5.00 discount
    // writes off 100.00. Fine and interest stay in their own fields and don't change this value.
    titulo.Valor = RoundValor(p["VALORPGTOCP"].AsFloat() + titulo.Desconto);
    titulo.FCodigoContaMulta = p["CONTAMULTA"].AsInteger();
    titulo.FCodigoContaJuro = p["CONTAJURO"].AsInteger();
    titulo.FCodigoContaDesconto = p["CONTADESCONTO"].AsInteger();
    titulo.FCodigoContaContraPartida = p["CODIGOCAIXAPLANODEST"].AsInteger();
    titulo.FCheque = LerCheque(p);
    return titulo;
}

/// The first account that a payment lacks; empty when it has all.
QString ContaQueFalta(const TnTituloFin &t)
{
    // A null account is read as 0 and so counts as missing. Those of fine, interest and discount
    // are required only when there is an amount for them. The words complete the sentence "falta a
    // conta …" in LerPagamentos.
    return t.CodigoConta < 1                            ? "do título"
        : t.FCodigoContaContraPartida < 1               ? "de caixa"
        : t.Multa != 0 && t.FCodigoContaMulta < 1       ? "da multa"
        : t.Juro != 0 && t.FCodigoContaJuro < 1         ? "dos juros"
        : t.Desconto != 0 && t.FCodigoContaDesconto < 1 ? "do desconto"
                                                        : "";
}

void AvisarCache(int64_t codigoEscrit)
{
    using nFprListaCds::TListaCds;
    // Asked first so that a run without these lists doesn't create them just to be told of a
    // change.
    if (!TListaCds::ExisteObjeto())
        return;
    nFprEntidadeObserver::TnSujeitoContaRecPag sujeito;
    sujeito.FinalidadeAcerto = faPagar;
    sujeito.CodigoEscrit = codigoEscrit;
    sujeito.Attach(TListaCds::GetInstance());
    sujeito.Notify();
}

}

TnFinMigracaoContasPagar::TnFinMigracaoContasPagar(TnDMPowerParam &processo) : TnFinMigracaoContasPagar(processo.Progresso()) {}

QString TnFinMigracaoContasPagar::ArquivoAjustes()
{
    // The name of the database is part of the file name, which keeps the logs of different
    // databases apart.
    return PegarDirInis() + NomeArquivoSeguro(nDMConexao.Database()) + "AjusteFinanc.txt";
}

QString TnFinMigracaoContasPagar::Tabela(const char *nome) const { return QString(nome) + (MigrarSomenteRestantes ? "BACKUP" : ""); }

void TnFinMigracaoContasPagar::Migrar()
{
    // Emptied at the start so that nothing from an earlier run of the same object is settled or
    // logged again.
    listaTitulos.Clear();
    listaTitulosSomenteBaixa.Clear();
    logAjustados.clear();
    if (MigrarSomenteRestantes)
        RelatarIdenticos();
    const auto contas = LerPendentes();
    const auto &cp = contas->PegarMapper<TMapCP>();
    bool faltaConta = false;
    // One pass finds out whether a default account is needed. The person is asked once at most,
    // and before the transaction opens, so that no transaction waits for an answer.
    contas->ForEach([&] { faltaConta |= cp.CONTA.IsNull(); });
    const int64_t contaPadrao = faltaConta ? SolicitarContaObrigar("Informe um plano de contas padrão para contas a pagar:") : 0;

    TnTransacao transacao;
    nFinMigracaoPessoas::TnFinMigracaoPessoas pessoas;
    progresso.SetProgressoVisivel(2);
    progresso.ConfigurarProgressoTotal(*contas, "Gerando dados FprContaPagar...");
    // The mapper cp follows the current row of contas, so its fields change with each Next and
    // must be read before it.
    for (contas->First(); !contas->Eof(); contas->Next(), progresso.IncProgressoTotal()) {
        TnTituloFin documento;
        documento.CodigoEscrit = cp.CODIGOESCRIT.AsInteger();
        documento.CodigoPessoaFin = pessoas.CriarPessoaFinSeNecessEPegarCodigo(cp.CODIGOPESSOA.AsInteger());
        documento.NomePessoa = cp.NOMEPESSOA.AsString();
        documento.CodigoConta = VarToIntDef(cp.CONTA.AsVariant(), contaPadrao);
        documento.FNumeroDcto = cp.NUMERODCTOCP.AsString();
        // The full value of the document, against which LerPagamentos measures when the title is
        // paid off.
        documento.FValorQuitar = cp.VALORCP.AsFloat();
        documento.FCodigoCabecalho = QString::number(GravarDocumento(cp, documento.CodigoPessoaFin, documento.CodigoConta));
        documento.FCodigoTitulo = Parcela;
        LerPagamentos(cp, documento);
    }
    // Settlements that move money come first, then the plain write-offs. Both run before the
    // commit, so an error in either leaves the migration unrecorded.
    Liquidar();
    GerarPagamentosTitulosSemContasOrigem();
    if (MigrarSomenteRestantes)
        GravarArquivo(logAjustados, ArquivoAjustes());
    transacao.Commit();
}

// The check runs over the whole list before anything is written. Two identical documents that are
// both new thus pass together, but once one of them is stored, a later run takes both for
// migrated.
std::unique_ptr<TnClientDataSet> TnFinMigracaoContasPagar::LerPendentes() const
{
    auto contas = ExecutarSQL(QString(SQLContas).arg(Tabela("CONTAPAGAR"), Tabela("CONTAPAGA")));
    progresso.ConfigurarProgressoTotal(*contas, "Carregando dados das contas a pagar...");
    // Rows are only marked during the pass and deleted afterwards, since deleting while ForEach is
    // moving would disturb its position.
    std::vector<TnClientDataSet::TBookmark> importadas;
    contas->ForEach([&] {
        if (JaImportada(contas->PegarMapper<TMapCP>()))
            importadas.push_back(contas->GetBookmark());
        progresso.IncProgressoTotal();
    });
    for (const auto marca : importadas)
        if (contas->GotoBookmark(marca))
            contas->Delete();
    return contas;
}

void TnFinMigracaoContasPagar::RelatarIdenticos()
{
    // One list serves the select, the grouping and the heading of the log, with the bars turned
    // into commas for SQL. The count comes as an extra last field, which the loop over FieldCount
    // writes too.
    const QString colunas =
        "CODIGOESCRIT|NUMERODCTOCP|DATAEMISSAOCP|DATAVCTOCP|VALORCP|CODIGOCAIXAPLANO|STATUSCP|OBSERVCP|CODIGOUSUARIO|ORIGEMDADO";
    const auto grupos = ExecutarSQL(
        QString("select %1, count(*) from CONTAPAGARBACKUP group by %1 having count(*) > 1").arg(QString(colunas).replace(u'|', u',')));
    if (!grupos->IsEmpty())
        logAjustados += QString("Dados de registros da CONTAPAGARBACKUP que são idênticos e poderão não ser ajustados: ") + Quebra + colunas
            + "|Qtde Registros Idênticos" + Quebra;
    grupos->ForEach([&] {
        for (int i = 0; i < grupos->FieldCount(); ++i)
            logAjustados += grupos->Fields(i).AsString() + u'|';
        logAjustados += Quebra;
    });
    logAjustados += QString(Quebra).repeated(3);
}

// Writes the header under the next code of the office and then its only title, and returns the
// header's code. JaImportada searches by the header's columns, so what is stored here decides
// whether a later run finds the document.
int64_t TnFinMigracaoContasPagar::GravarDocumento(const TMapCP &cp, int64_t pessoa, int64_t conta)
{
    const int64_t escritorio = cp.CODIGOESCRIT.AsInteger();
    const Variant emissao = cp.DATAEMISSAOCP.AsVariant(), vencimento = cp.DATAVCTOCP.AsVariant(), valor = cp.VALORCP.AsVariant();
    const int64_t cabecalho =
        IncluirComProximoCodigo("FPRCONTAPAGARCAB", "CODIGOPAGARCAB", "CODIGOESCRIT = :ESCRIT", {escritorio}, [&](int64_t codigo) {
            InsertRegistro(
                "FPRCONTAPAGARCAB",
                "CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPESSOAFIN, DATALANCAMENTOPAGCAB, NUMERONF, DIASVENCTOCAB, ESPECIENF, SERIENF, "
                "CHAVENFECAB, TIPODOCCAB, DESCRTIPODOCCAB, PARCELASCAB, VALORPAGCAB, DATAVENCTOPAGCAB, TIPOVENCTOCAB, CODIGOCONTA, "
                "HISTORICOCAIXACAB, ORIGEMPAG",
                {escritorio, codigo, pessoa, emissao, 0, 0, "", "", "", OutroDocumento, cp.NUMERODCTOCP.AsVariant(), 1, valor, vencimento,
                 tdDataFixa, conta, cp.Complemento(), ogLancamento});
        });
    // The value goes in twice, as the amount and as the open balance. The title starts open and
    // unpaid even when the old document was settled; the payments lower the balance later.
    InsertRegistro(
        "FPRCONTAPAGAR",
        "CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPAGAR, CODIGOCONTA, CODIGOPESSOAFIN, SITUACAOPAG, DOCUMENTOPAG, CODIGOBARRAS, HISTORICOPAG, "
        "DATALANCAMENTOPAG, DATAVENCIMENTOPAG, VALORPAG, SALDOPAG, NOMINALPAG, JUROPAG, MULTAPAG, DESCONTOPAG, TARIFAPAG, ORIGEMPAG, PARCELAPAG",
        {escritorio,
         cabecalho,
         Parcela,
         CodigoOuNulo(conta),
         pessoa,
         sdAberto,
         "",
         "",
         cp.OBSERVCP.AsString().left(500),
         emissao,
         vencimento,
         valor,
         valor,
         0,
         0,
         0,
         0,
         0,
         ogLancamento,
         Parcela});
    AvisarCache(escritorio);
    if (MigrarSomenteRestantes)
        logAjustados += Format("CONTAPAGARBACKUP (%0:s) gerou FPRCONTAPAGARCAB (CODIGOESCRIT: %1:d; CODIGOPAGARCAB: %2:d) e "
                               "FPRCONTAPAGAR (CODIGOESCRIT: %1:d; CODIGOPAGARCAB: %2:d; CODIGOPAGAR: %3:d) \r\n",
                               {cp.Chave(), escritorio, cabecalho, Parcela});
    return cabecalho;
}

// Each payment takes one of three ways. One that lacks an account is reported and only written
// off. One that comes while the title is still open is settled normally. One that comes after it
// is paid is split in two, a write-off and a movement of money without title.
void TnFinMigracaoContasPagar::LerPagamentos(const TMapCP &cp, const TnTituloFin &documento)
{
    const auto linhas = ExecutarSQL(QString(SQLPagamentos).arg(Tabela("CONTAPAGA")),
                                    {documento.CodigoEscrit, cp.CODIGOPESSOA.AsVariant(), documento.FNumeroDcto});
    std::vector<TnTituloFin> pagamentos;
    linhas->ForEach([&] {
        pagamentos.push_back(LerPagamento(*linhas, documento));
        if (MigrarSomenteRestantes)
            logAjustados += "CONTAPAGABACKUP (" + cp.Chave() + "; SEQ: " + (*linhas)["SEQCP"].AsString() + u')' + Quebra;
    });

    // Counts only payments that go to listaTitulos. With a document of 100.00 and payments of
    // 60.00, 40.00 and 10.00, the first two meet a sum of 0 and 60.00 and are settled; the third
    // meets 100.00 and is split. A document of value 0 has each complete payment split.
    double pago = 0;
    for (TnTituloFin &pagamento : pagamentos) {
        if (const QString falta = ContaQueFalta(pagamento); !falta.isEmpty()) {
            nFinIntegracaoFpr::TnFinIntegracaoFprUtil::Relatar(
                QString(
                    "O documento %1 da empresa %2 foi baixado pelo pagamento de %3, de %4, mas o dinheiro não saiu do caixa: falta a conta %5.")
                    .arg(documento.FNumeroDcto)
                    .arg(documento.CodigoEscrit)
                    .arg(FormatDateTime("dd/mm/yyyy", pagamento.DataLcto), Dinheiro(pagamento.Valor), falta));
            listaTitulosSomenteBaixa.AddTitulo<TnTituloFin>() = pagamento;
            continue;
        }
        // A settlement can't write off a title that is paid already: the money moves without the title, whose write-off follows alone.
        if (RoundValor(pago) >= documento.FValorQuitar) {
            // The copy has to be taken before the title code is set to 0, because the write-off
            // still needs to know its title.
            listaTitulosSomenteBaixa.AddTitulo<TnTituloFin>() = pagamento;
            pagamento.FCodigoTitulo = 0;
        }
        listaTitulos.AddTitulo<TnTituloFin>() = pagamento;
        // Grows after the test, so a payment that crosses the limit still goes whole: with 60.00
        // twice on 100.00, the second meets a sum of 60.00.
        pago += pagamento.Valor;
    }
}

void TnFinMigracaoContasPagar::GerarPagamentosTitulosSemContasOrigem()
{
    TnTransacao transacao;
    for (const auto &item : listaTitulosSomenteBaixa.ListaTitulos) {
        // The cast holds because LerPagamentos fills this list with TnTituloFin alone. Another
        // kind of title in it would break this loop.
        const auto &t = static_cast<const TnTituloFin &>(*item);
        const int64_t cabecalho = t.FCodigoCabecalho.toLongLong();
        // Write-offs are numbered within their title. The code is fetched just before the insert,
        // so that two payments of one title get different numbers.
        const int64_t baixa = PegarProximoCodigo("FPRCONTAPAGARBAIXA", "CODIGOPAGBAIXA",
                                                 "CODIGOESCRIT = :ESCRIT and CODIGOPAGARCAB = :CAB and CODIGOPAGAR = :TITULO",
                                                 {t.CodigoEscrit, cabecalho, t.FCodigoTitulo});
        InsertRegistro(
            "FPRCONTAPAGARBAIXA",
            "CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPAGAR, CODIGOPAGBAIXA, HISTORICOBAIXA, DATALANCAMENTOBAIXA, VALORBAIXA, VALORJUROBAIXA, "
            "VALORMULTABAIXA, VALORDESCBAIXA",
            {t.CodigoEscrit, cabecalho, t.FCodigoTitulo, baixa, t.Observacao().left(100), t.DataLcto, t.Valor, t.Juro, t.Multa,
             t.Desconto});
        // The balance is brought up to date after each insert, once the new write-off is in the
        // table.
        nFprBaixaTitulo::AtualizarSaldoTitulo(ttPagar, t.CodigoEscrit, cabecalho, t.FCodigoTitulo);
    }
    transacao.Commit();
    // Emptied once written, so a second call wouldn't write off the same payments again.
    listaTitulosSomenteBaixa.Clear();
}

// Hands the collected payments to the integration as payables, one pass for the whole migration.
// The engine gets pointers to the list and the progress display, which belong to this object and
// outlive it.
void TnFinMigracaoContasPagar::Liquidar()
{
    TnIntegracaoFinFpr integracao;
    integracao.Progresso = &progresso;
    integracao.ListaTitulos = &listaTitulos;
    integracao.FinalidadeAcerto = faPagar;
    integracao.TipoAcerto = taTransacao;
    integracao.GerarIntegracao();
}

// Repeats the question until there is an account other than 0, so callers needn't check the
// answer. It is left otherwise only by an exception: an unexpected error, a run without a person,
// or a cancelled dialog.
int64_t TnFinMigracaoContasPagar::SolicitarContaObrigar(const QString &pergunta)
{
    while (true) {
        // Set again in each round, so that an empty answer isn't explained with the error of the
        // round before.
        QString motivo = "Você deve informar um plano de contas";
        try {
            if (const int64_t conta = zIriSFuncoes_U::SolicitarConta(pergunta))
                return conta;
        } catch (const Exception &erro) {
            motivo = erro.Message();
            // These three texts mean that the entry was wrong, which is worth another try; other
            // errors go on to the caller. The test depends on the exact wording of the messages.
            if (!motivo.contains("Conta inválida") && !motivo.contains("Conta não localizada") && !motivo.contains("requerido"))
                throw;
        }
        // Without a person to answer, asking again would never end, so the question and the reason
        // become the error.
        if (!nDMConexao.Interativo)
            throw Exception(pergunta + u' ' + motivo);
        // The answer is the index of the button: 0 is "Ok" and asks again, anything else aborts
        // the migration.
        if (nMessageDlg(motivo, mtWarning, {"Ok", "Cancelar"}) != 0)
            Abort();
    }
}

}
