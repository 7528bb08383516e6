/*
 * Saves, deletes and loads a settlement with its lines and what hangs on them: cost-centre shares,
 * cheques, titles and write-offs of other modules. Callers fill the object, or just its office and
 * code, and call Salvar, Deletar or Carregar. Salvar writes the settlement first and then line by
 * line, because the codes drawn on the way are handed down from settlement to line to cheque.
 * Salvar and Deletar work inside Tentar, which turns an exception into a message, so their callers
 * must look at OperacaoSucesso or MensagemErro; Carregar lets exceptions out.
 */
#include "nFprEntidadeTransacao.h"
#include "nCodigoOuNulo.h"
#include "nFprBaixaTitulo.h"
#include "nFprContabilizar.h"
#include "nProximoCodigo.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriTipos.h"
#include <map>

using namespace nFprTipos;

namespace nFprEntidadeTransacao {

TMensagem Mensagem;
std::shared_ptr<TTransacao> Transacao;

namespace {

// The values that go with these conditions come in the order of their parameters, the office
// first.
constexpr char DoAcerto[] = "CODIGOESCRIT = :ESCRIT and CODIGOACERTO = :ACERTO";
constexpr char DoCheque[] = "CODIGOESCRIT = :ESCRIT and CODIGOCHEQUE = :CHEQUE";
constexpr char DoEscritorio[] = "CODIGOESCRIT = :ESCRIT";

// Ties a list of lines to the number stored in ORIGEMCAIXA. Saving, loading and Contas() go
// through this one table, so a line comes back into the list it was saved from, and the order here
// is the order of writing.
constexpr std::pair<TListaContas TTransacao::*, TOrigemCaixa> Lados[] = {
    {&TTransacao::Origem, oxOrigem}, {&TTransacao::OrigemCalc, oxCalculado}, {&TTransacao::Destino, oxDestino}};

/// Where the write-offs of another module are tied to a settlement: the table, and the columns of a TnTituloBaixa in it.
struct TnTabelaLink {
    const char *Nome;
    // GravarLink writes from these members and LerLinks reads into them, so a column added here is
    // covered both ways.
    std::vector<std::pair<const char *, int64_t TnTituloBaixa::*>> Colunas;
};

// The choice rests on TipoAcerto, FinalidadeAcerto and EhVendaParcela, so Carregar must have read
// these before LerLinks asks. An empty result means that the type has no such links: GravarLink
// then raises, and LerLinks has nothing to read.
std::optional<TnTabelaLink> TabelaLink(const TTransacao &transacao)
{
    using T = TnTituloBaixa;
    const auto daVenda = [](const char *nome, const char *titulo) {
        return TnTabelaLink{nome, {{"CODIGOVENDA", &T::Cabecalho}, {titulo, &T::CodigoTitulo}, {"CODIGOBAIXA", &T::CodigoTituloBaixa}}};
    };
    // Whatever isn't faReceber is treated as paying.
    const bool recebe = transacao.FinalidadeAcerto == faReceber;
    switch (transacao.TipoAcerto) {
    case taIntegracaoLocacao:
        return TnTabelaLink{"FPRACERTOCXTT", {{"CODIGOTITULO", &T::CodigoTitulo}, {"CODIGOTITULOBAIXA", &T::CodigoTituloBaixa}}};
    case taIntegracaoIncorporacao:
        return TnTabelaLink{"FPRACERTOCXNE",
                            {{"CODIGONOTAENT", &T::Cabecalho},
                             {"CODIGONOTAENTPARCELA", &T::CodigoTitulo},
                             {"CODIGONOTAENTPARCELABAIXA", &T::CodigoTituloBaixa}}};
    case taIntegracaoVenda: {
        // Four tables are possible here. Receiving goes to FPRACERTOCXVCR, or to FPRACERTOCXVPR
        // with EhVendaParcela; paying goes to FPRACERTOCXVCP or FPRACERTOCXVRP.
        if (!transacao.EhVendaParcela)
            return recebe ? daVenda("FPRACERTOCXVCR", "CODIGOCOMISSAOREC") : daVenda("FPRACERTOCXVCP", "CODIGOCOMISSAOPAG");
        TnTabelaLink tabela = daVenda(recebe ? "FPRACERTOCXVPR" : "FPRACERTOCXVRP", "CODIGOPARCELA");
        // Of the tables in this function, this is the one that also records the person.
        if (!recebe)
            tabela.Colunas.emplace_back("CODIGOPESSOAFIN", &T::CodigoPessoaFin);
        return tabela;
    }
    default: return {};
    }
}

// ---- writing

void GravarAcerto(TTransacao &t)
{
    if (!t.DataTransacao)
        throw Exception("A transação não tem data.");
    const TDateTime agora = PegarDataServidor(false);
    // A function of the code, so that it serves both for a code drawn now and for one that is
    // given. CodigoTransacao is set after the insert, so it holds a code that went in.
    const auto incluir = [&](int64_t codigo) {
        InsertRegistro("FPRACERTO",
                       "CODIGOESCRIT, CODIGOACERTO, FINALIDADEACERTO, TIPOACERTO, DATAACERTO, VALORACERTO, CODIGOPESSOAFIN, CODIGOREMESSA, "
                       "CODIGOCONTABANC, EHVENDAPARCELA, CODIGOUSUARIO, DATAHORAALTERACAO, ORIGEMDADO",
                       {t.CodigoEscrit, codigo, t.FinalidadeAcerto, t.TipoAcerto, t.DataTransacao.Data(), std::abs(t.TotalOrigem),
                        CodigoOuNulo(t.CodigoPessoaFin), CodigoOuNulo(t.CodigoRemessa), CodigoOuNulo(t.CodigoContaBanc),
                        t.EhVendaParcela ? "1" : "0", CodigoOuNulo(nDMConexao.CodigoUsuario), agora, t.OrigemDado});
        t.CodigoTransacao = codigo;
    };
    // A settlement that is recreated goes back under the code it had, without drawing a new one.
    if (t.CodigoTransacaoRecriar > 0)
        incluir(t.CodigoTransacaoRecriar);
    else
        IncluirComProximoCodigo("FPRACERTO", "CODIGOACERTO", DoEscritorio, {t.CodigoEscrit}, incluir);
}

void GravarCaixa(TConta &conta)
{
    // Checked before anything of the line is written, since the movement also goes into the shares
    // and decides between receivable and payable for a title without a kind.
    if (conta.TipoMovimento != ncDebito && conta.TipoMovimento != ncCredito)
        throw Exception(QString("O lançamento da conta %1 não é débito nem crédito.").arg(conta.CodigoConta));
    constexpr int Sintetica = 1;
    // An account whose TIPOCONTA is null counts as 2 and is accepted. A null result can therefore
    // mean just one thing, that there is no such account.
    const Variant tipo = PegarValorCampo("FPRCONTA", "coalesce(TIPOCONTA, 2)", "CODIGOCONTA = :CONTA", {conta.CodigoConta});
    if (tipo.AsInteger() == Sintetica) // no balance would show the amount
        throw Exception(QString("A conta %1 é sintética e não recebe lançamentos. Escolha uma analítica.").arg(conta.CodigoConta));
    if (tipo.IsNull())
        throw Exception(conta.CodigoConta == 0 ? QString("Falta a conta do lançamento de %1.").arg(Dinheiro(conta.ValorConta))
                                               : QString("A conta %1 não existe no plano de contas.").arg(conta.CodigoConta));
    // The code must be known before the rest of the line is written: link, shares, cheques and
    // write-offs all carry it.
    conta.CodigoCaixa = IncluirComProximoCodigo("FPRCAIXA", "CODIGOCAIXA", DoEscritorio, {conta.CodigoEscrit}, [&](int64_t codigo) {
        InsertRegistro(
            "FPRCAIXA",
            "CODIGOESCRIT, CODIGOCAIXA, TIPOMOVCAIXA, ORIGEMLCTOCAIXA, DATACAIXA, VALORCAIXA, CODIGOCONTA, CODIGOHISTCTB, COMPLHIST, "
            "CODIGOPESSOAFIN, CODIGOMOEDA, COTACAO",
            {conta.CodigoEscrit, codigo, conta.TipoMovimento, conta.OrigemLcto, conta.DataOperacao, conta.ValorConta, conta.CodigoConta,
             CodigoOuNulo(conta.CodigoHistCtb), conta.Observacao.left(TamanhoComplemento), CodigoOuNulo(conta.CodigoPessoaFin),
             CodigoOuNulo(conta.Moeda.CodigoMoeda), conta.Cotacao});
    });
    InsertRegistro("FPRACERTOCX", "CODIGOESCRIT, CODIGOACERTO, CODIGOCAIXA, ORIGEMCAIXA, CODIGOCONTA, VALORCAIXA",
                   {conta.CodigoEscrit, conta.CodigoTransacao, conta.CodigoCaixa, conta.OrigemCaixa, conta.CodigoConta, conta.ValorConta});
}

void GravarRateios(TConta &conta)
{
    // Shares of the same centre are added up, so that the line has one row for a centre. Shares of
    // 30 and 20 for one centre are stored as a single 50.
    std::map<int64_t, double> porCentro;
    for (TRateioCentroCusto &rateio : conta.CentroCusto) {
        rateio.CodigoEscrit = conta.CodigoEscrit;
        rateio.CodigoCaixa = conta.CodigoCaixa;
        porCentro[rateio.CodigoCentroCusto] += rateio.Valor;
    }
    for (const auto &[centro, valor] : porCentro)
        InsertRegistro("FPRCAIXACUSTO", "CODIGOESCRIT, CODIGOCAIXA, CODIGOCENTROCUSTO, NATURLCTOCUSTO, VALORCUSTO",
                       {conta.CodigoEscrit, conta.CodigoCaixa, centro, conta.TipoMovimento, valor});
}

void GravarCheque(const TConta &conta, TnCheque &cheque)
{
    cheque.CodigoEscrit = conta.CodigoEscrit;
    cheque.CodigoTransacao = conta.CodigoTransacao;
    cheque.CodigoCaixa = conta.CodigoCaixa;
    const auto incluir = [&](int64_t codigo) {
        InsertRegistro(
            "FPRCHEQUE",
            "CODIGOESCRIT, CODIGOCHEQUE, CODIGOBANCO, CODIGOCONTABANC, CODIGOPESSOAFIN, CODIGOAGENCIABANC, NUMEROCHEQUE, DATAEMISSAO, "
            "DATAPREVISAO, NOMINAL, VALOR, SITUACAO, TIPOCHEQUE, STATUSCHEQUE, NRCONTABANC, DGCONTABANC",
            {cheque.CodigoEscrit, codigo, CodigoOuNulo(cheque.CodigoBanco), CodigoOuNulo(cheque.CodigoContaBanco),
             CodigoOuNulo(cheque.CodigoPessoaFin), CodigoOuNulo(cheque.CodigoAgenciaBanc), cheque.NumeroCheque, cheque.DataEmissao,
             cheque.DataPrevisao, cheque.Nominal.left(100), cheque.Valor, 0, cheque.TipoCheque,
             cheque.StatusAtual != scNenhum ? cheque.StatusAtual : cheque.StatusCheque, cheque.NrContaBanc, cheque.DgContaBanco});
    };
    // Another station may have used the leaf since it was typed. While that one isn't committed, both want the same code, and the
    // loser looks again. The leaf of a cancelled cheque can still be there.
    const auto incluirNovo = [&](int64_t codigo) {
        // Asked inside the function that inserts, so that the test is made for the code about to
        // be used. Cheques of third parties, and own ones without account or number, have no leaf
        // to compare and skip it.
        if (cheque.TipoCheque == chProprio && cheque.CodigoContaBanco > 0 && !cheque.NumeroCheque.isEmpty()
            && PegarTemRegistro("FPRCHEQUE",
                                QString(DoEscritorio)
                                    + " and CODIGOCONTABANC = :CONTA and NUMEROCHEQUE = :NUMERO and coalesce(SITUACAO, 0) <> :CANCELADO",
                                {cheque.CodigoEscrit, cheque.CodigoContaBanco, cheque.NumeroCheque, zIriTipos::scCancelado}))
            throw Exception(QString("O cheque %1 desta conta já foi emitido.").arg(cheque.NumeroCheque));
        incluir(codigo);
    };
    // Three cases. Without a code the cheque is new and gets one. With a code whose row is gone,
    // it is inserted again under that code. With a code whose row exists, the row stays as it is
    // and just the link below is added.
    if (cheque.CodigoCheque < 1)
        cheque.CodigoCheque = IncluirComProximoCodigo("FPRCHEQUE", "CODIGOCHEQUE", DoEscritorio, {cheque.CodigoEscrit}, incluirNovo);
    else if (!PegarTemRegistro("FPRCHEQUE", DoCheque, {cheque.CodigoEscrit, cheque.CodigoCheque}))
        incluir(cheque.CodigoCheque);
    // The link keeps StatusCheque, the state within this settlement, whereas the cheque's own row
    // prefers StatusAtual. LerCheques reads them back into the same two members.
    InsertRegistro("FPRACERTOCH", "CODIGOESCRIT, CODIGOACERTO, CODIGOCHEQUE, CODIGOCAIXA, STATUSNOACERTO, HISTORICO",
                   {cheque.CodigoEscrit, cheque.CodigoTransacao, cheque.CodigoCheque, cheque.CodigoCaixa, cheque.StatusCheque,
                    cheque.Historico.left(TamanhoComplemento)});
}

// The write-off comes by value, so the person filled in below doesn't reach the caller's object.
void GravarLink(const TTransacao &transacao, const TConta &conta, TnTituloBaixa baixa)
{
    const auto tabela = TabelaLink(transacao);
    if (!tabela)
        throw Exception("Este tipo de transação não liquida baixas de outros módulos.");
    if (baixa.CodigoPessoaFin == 0)
        baixa.CodigoPessoaFin = conta.CodigoPessoaFin;
    QString colunas = "CODIGOESCRIT, CODIGOACERTO, CODIGOCAIXA, CODIGOCONTA";
    VariantList valores{conta.CodigoEscrit, conta.CodigoTransacao, conta.CodigoCaixa, conta.CodigoConta};
    // Column and value are added in the same step, which keeps the two lists in the same order.
    // For taIntegracaoLocacao the four fixed columns are followed by CODIGOTITULO and
    // CODIGOTITULOBAIXA.
    for (const auto &[coluna, membro] : tabela->Colunas) {
        Add(colunas, coluna, ", ");
        valores.push_back(baixa.*membro);
    }
    InsertRegistro(tabela->Nome, colunas, valores);
}

// Completes the line from the settlement and then writes it. GravarAcerto must have run, as the
// settlement's code is copied from there.
void GravarConta(const TTransacao &transacao, TConta &conta, TOrigemCaixa lado)
{
    conta.CodigoEscrit = transacao.CodigoEscrit;
    conta.CodigoTransacao = transacao.CodigoTransacao;
    conta.OrigemCaixa = lado;
    // A line without a date takes the settlement's, and the time of day is dropped from either.
    conta.DataOperacao = (conta.DataOperacao ? conta.DataOperacao : transacao.DataTransacao).Data();
    // The title's person comes before the settlement's; a person already on the line is kept.
    if (conta.CodigoPessoaFin == 0)
        conta.CodigoPessoaFin = conta.Titulo.CodigoPessoaFin != 0 ? conta.Titulo.CodigoPessoaFin : transacao.CodigoPessoaFin;

    // First, because the steps after it use the CodigoCaixa that it draws.
    GravarCaixa(conta);
    GravarRateios(conta);
    // A cheque marked srRemovendo stays in the list in memory but gets neither a row nor a link.
    for (TnCheque &cheque : conta.Cheque)
        if (cheque.StatusRegistro != srRemovendo)
            GravarCheque(conta, cheque);
    // Relies on the date, settlement code and CodigoCaixa set above, which go into the write-off.
    nFprBaixaTitulo::BaixarTitulo(conta);
    for (const TnTituloBaixa &baixa : conta.TituloBaixa)
        GravarLink(transacao, conta, baixa);
}

// ---- deleting

std::vector<int64_t> CodigosDoAcerto(const TTransacao &transacao, const QString &coluna, const QString &tabela)
{
    std::vector<int64_t> codigos;
    // Column and table become part of the SQL text, so they must be fixed names from the code; the
    // two codes go as parameters.
    const auto linhas =
        ExecutarSQL("select " + coluna + " from " + tabela + " where " + DoAcerto, {transacao.CodigoEscrit, transacao.CodigoTransacao});
    linhas->ForEach([&] { codigos.push_back(linhas->Fields(0).AsInteger()); });
    return codigos;
}

void Excluir(const TTransacao &t)
{
    const VariantList chave{t.CodigoEscrit, t.CodigoTransacao};
    // Of two stations that delete it at once, only one gets past this.
    if (ExecutarSQLDireto(QString("update FPRACERTO set TIPOACERTO = TIPOACERTO where ") + DoAcerto, chave) == 0)
        throw Exception(QString("A transação nº %1 não foi localizada.").arg(t.CodigoTransacao));
    // Read after the update above has locked the row, so the type can't change between this test
    // and the deletion.
    if (PegarValorCampo("FPRACERTO", "TIPOACERTO", DoAcerto, chave).AsInteger() == taNegociacao)
        throw Exception(QString("A transação nº %1 é uma negociação, e só pode ser removida como tal.").arg(t.CodigoTransacao));

    // Both lists must be read now, because the links they come from go away with the settlement.
    const std::vector<int64_t> caixas = CodigosDoAcerto(t, "CODIGOCAIXA", "FPRACERTOCX");
    const std::vector<int64_t> cheques = CodigosDoAcerto(t, "CODIGOCHEQUE", "FPRACERTOCH");
    // Comes before the settlement goes, as it finds the write-offs by the settlement's code. A
    // title that can't be reopened raises here and stops the rest.
    nFprBaixaTitulo::EstornarTitulos(t.CodigoEscrit, t.CodigoTransacao);
    // Takes the same key as Gerar in Salvar, so it clears what was generated for this settlement.
    nFprContabilizar::Limpar({t.CodigoEscrit, gcMovimentacao, t.CodigoTransacao});
    LimpaRegistro("FPRACERTO", DoAcerto, chave); // with all its links
    // Whoever has it on the screen at another station must not undo the next one in its place.
    AposentarCodigo("FPRACERTO", "CODIGOACERTO", DoEscritorio, {t.CodigoEscrit}, t.CodigoTransacao);
    for (const int64_t caixa : caixas)
        LimpaRegistro("FPRCAIXA", "CODIGOESCRIT = :ESCRIT and CODIGOCAIXA = :CAIXA", {t.CodigoEscrit, caixa});
    // A cheque goes only if the caller asked for it and no other settlement refers to it. The test
    // works because this settlement's own links are already gone; before that, a cheque would be
    // found through them.
    for (const int64_t cheque : cheques)
        if (t.RemoverCheques && !PegarTemRegistro("FPRACERTOCH", DoCheque, {t.CodigoEscrit, cheque}))
            LimpaRegistro("FPRCHEQUE", DoCheque, {t.CodigoEscrit, cheque});
}

// ---- reading

/// Hands each row of a select over the whole settlement to the line of its CODIGOCAIXA. A select for each line would have the
/// database walk the settlement's rows again and again.
void ParaCadaConta(TTransacao &transacao, const QString &sql, const std::function<void(TConta &, const TnClientDataSet &)> &ler)
{
    // The pointers lead into the transaction's lists, so the reader may fill a line but must not
    // add or remove lines. The lines have to be loaded before this.
    std::map<int64_t, TConta *> contas;
    for (TConta *conta : transacao.Contas())
        contas[conta->CodigoCaixa] = conta;
    const auto linhas = ExecutarSQL(sql, {transacao.CodigoEscrit, transacao.CodigoTransacao});
    linhas->ForEach([&] {
        // A row whose CODIGOCAIXA belongs to none of the lines is passed over.
        if (const auto conta = contas.find((*linhas)["CODIGOCAIXA"].AsInteger()); conta != contas.end())
            ler(*conta->second, *linhas);
    });
}

void LerRateios(TTransacao &transacao)
{
    const QString sql = "select C.CODIGOCAIXA, C.CODIGOCENTROCUSTO, C.VALORCUSTO from FPRACERTOCX A "
                        "left join FPRCAIXACUSTO C on C.CODIGOESCRIT = A.CODIGOESCRIT and C.CODIGOCAIXA = A.CODIGOCAIXA "
                        "where A.CODIGOESCRIT = :ESCRIT and A.CODIGOACERTO = :ACERTO and C.CODIGOCAIXA is not null order by 2";
    // The percentage isn't stored but worked out from the line's amount: 50 on a line of 200 gives
    // 25. ValorConta must therefore be loaded first.
    ParaCadaConta(transacao, sql, [](TConta &conta, const TnClientDataSet &rateio) {
        const double valor = rateio["VALORCUSTO"].AsFloat();
        conta.CentroCusto.push_back({.CodigoEscrit = conta.CodigoEscrit,
                                     .CodigoCaixa = conta.CodigoCaixa,
                                     .CodigoCentroCusto = rateio["CODIGOCENTROCUSTO"].AsInteger(),
                                     .PercentualCentroCusto = Dividir(valor * 100, conta.ValorConta),
                                     .Valor = valor,
                                     .Operacao = ocBrowser});
    });
}

void LerCheques(TTransacao &transacao)
{
    // The cheque's data comes from its own row; line, state and history come from the link, as
    // they belong to this settlement.
    const QString sql = "select C.*, A.CODIGOCAIXA, A.STATUSNOACERTO, A.HISTORICO from FPRACERTOCH A "
                        "left join FPRCHEQUE C on C.CODIGOESCRIT = A.CODIGOESCRIT and C.CODIGOCHEQUE = A.CODIGOCHEQUE "
                        "where A.CODIGOESCRIT = :ESCRIT and A.CODIGOACERTO = :ACERTO order by A.CODIGOCHEQUE";
    ParaCadaConta(transacao, sql, [&](TConta &conta, const TnClientDataSet &c) {
        // Inserido and srNavegando mark the cheque as one that came from the database. The line's
        // HashCode ties it to the line in memory.
        conta.Cheque.push_back({.HashConta = conta.HashCode,
                                .CodigoEscrit = conta.CodigoEscrit,
                                .CodigoTransacao = conta.CodigoTransacao,
                                .CodigoCaixa = conta.CodigoCaixa,
                                .CodigoCheque = c["CODIGOCHEQUE"].AsInteger(),
                                .CodigoPessoaFin = c["CODIGOPESSOAFIN"].AsInteger(),
                                .CodigoBanco = c["CODIGOBANCO"].AsInteger(),
                                .CodigoAgenciaBanc = c["CODIGOAGENCIABANC"].AsInteger(),
                                .NrContaBanc = c["NRCONTABANC"].AsString(),
                                .DgContaBanco = c["DGCONTABANC"].AsString(),
                                .CodigoContaBanco = c["CODIGOCONTABANC"].AsInteger(),
                                .NumeroCheque = c["NUMEROCHEQUE"].AsString(),
                                .DataEmissao = c["DATAEMISSAO"].AsDateTime(),
                                .DataPrevisao = c["DATAPREVISAO"].AsDateTime(),
                                .Nominal = c["NOMINAL"].AsString(),
                                .Valor = c["VALOR"].AsFloat(),
                                .TipoCheque = TTipoCheque(c["TIPOCHEQUE"].AsInteger()),
                                .Inserido = true,
                                .StatusCheque = TStatusCheque(c["STATUSNOACERTO"].AsInteger()),
                                .StatusAtual = TStatusCheque(c["STATUSCHEQUE"].AsInteger()),
                                .Historico = c["HISTORICO"].AsString(),
                                .StatusRegistro = srNavegando,
                                .TipoAcerto = transacao.TipoAcerto});
    });
}

void LerLinks(TTransacao &transacao)
{
    const auto tabela = TabelaLink(transacao);
    if (!tabela)
        return;
    // The column names come from the same table as in GravarLink, so the row is read back into the
    // members it was written from.
    ParaCadaConta(transacao, QString("select * from %1 where %2").arg(tabela->Nome, DoAcerto),
                  [&](TConta &conta, const TnClientDataSet &link) {
                      TnTituloBaixa baixa{.CodigoEscrit = conta.CodigoEscrit};
                      for (const auto &[coluna, membro] : tabela->Colunas)
                          baixa.*membro = link[coluna].AsInteger();
                      conta.TituloBaixa.push_back(baixa);
                  });
}

TConta LerConta(const TTransacao &transacao, const TnClientDataSet &caixa)
{
    TConta conta;
    conta.CodigoEscrit = transacao.CodigoEscrit;
    conta.CodigoTransacao = transacao.CodigoTransacao;
    conta.CodigoCaixa = caixa["CODIGOCAIXA"].AsInteger();
    // Goes through the setter to get the account's description and modality as well, which the row
    // doesn't have.
    conta.SetCodigoConta(caixa["CODIGOCONTA"].AsInteger());
    conta.CodigoPessoaFin = caixa["CODIGOPESSOAFIN"].AsInteger();
    conta.DataOperacao = caixa["DATACAIXA"].AsDateTime();
    conta.Moeda.CodigoMoeda = caixa["CODIGOMOEDA"].AsInteger();
    conta.Cotacao = caixa["COTACAO"].AsFloat();
    conta.Observacao = caixa["COMPLHIST"].AsString();
    // The three amounts start out equal. As ValorOriginal is already filled, a later change under
    // ocEditar leaves it at the stored amount.
    conta.ValorConta = conta.ValorOriginal = conta.ValorTotal = caixa["VALORCAIXA"].AsFloat();
    conta.CodigoHistCtb = caixa["CODIGOHISTCTB"].AsInteger();
    conta.Operacao = ocBrowser;
    conta.TipoMovimento = int(caixa["TIPOMOVCAIXA"].AsInteger());
    conta.OrigemLcto = int(caixa["ORIGEMLCTOCAIXA"].AsInteger());
    conta.OrigemCaixa = int(caixa["ORIGEMCAIXA"].AsInteger());
    return conta;
}

// Remembers the amount from before the first edit. Under ocEditar, a value of 100 set to 80 and
// then to 60 ends with valor 60 and original 100, because original is no longer 0 the second time.
// Under another operation original isn't touched.
void MudarValor(double &valor, double &original, TContaOperacao operacao, double novo)
{
    if (operacao == ocEditar && original == 0)
        original = valor;
    valor = novo;
}

}

int64_t NovoHashCode()
{
    // Counts up for as long as the program runs, beginning with 1, so 0 is not given out. The
    // numbers have no meaning in the database.
    static int64_t ultimo = 0;
    return ++ultimo;
}

void TRateioCentroCusto::SetValor(double valor) { MudarValor(Valor, ValorOriginal, Operacao, valor); }

void TConta::SetValorConta(double valor) { MudarValor(ValorConta, ValorOriginal, Operacao, valor); }

// Code, description and modality must change together; setting CodigoConta directly would leave
// the other two with the former account.
void TConta::SetCodigoConta(int64_t codigo)
{
    const TListaCds::TnConta conta = TListaCds::Conta(codigo);
    CodigoConta = codigo;
    DescrConta = conta.Descricao;
    ModalidadeConta = conta.Modalidade;
}

TTransacao &TTransacao::GetInstance()
{
    // Created at the first use. The object is shared by whoever asks for it, so what one caller
    // leaves in it is there for the next until Clear.
    if (!Transacao)
        Transacao = std::make_shared<TTransacao>();
    return *Transacao;
}

void TTransacao::Clear() { *this = TTransacao(); }

QString TTransacao::MensagemErro() const
{
    // The first error counts, and warnings are passed over. After a save that gave just warnings
    // the text is empty.
    const auto erro = std::ranges::find(ListaMensagens, ntMsgErro, &TMensagem::Tipo);
    return erro == ListaMensagens.end() ? QString() : erro->Mensagem;
}

// Pointers to the lines themselves, in the order of Lados, so changes made through them reach the
// transaction. Ask again after adding or removing lines.
std::vector<TConta *> TTransacao::Contas()
{
    std::vector<TConta *> contas;
    for (const auto &[lista, lado] : Lados)
        for (TConta &conta : this->*lista)
            contas.push_back(&conta);
    return contas;
}

// Runs the work in one database transaction and reports through ListaMensagens and
// OperacaoSucesso. A std::exception doesn't get past this method.
void TTransacao::Tentar(const QString &aviso, const std::function<void()> &trabalho)
{
    ListaMensagens.clear();
    OperacaoSucesso = false;
    try {
        TnTransacao banco;
        trabalho();
        // Success is noted after the commit, so a commit that fails counts as a failure too.
        banco.Commit();
        OperacaoSucesso = true;
    } catch (const std::exception &erro) {
        // Replaces the list instead of adding to it, so warnings from work that didn't last aren't
        // shown beside the error.
        ListaMensagens = {{aviso + MensagemDe(erro), ntMsgErro}};
    }
    // The cached cheques may no longer match the database. The existence test avoids creating the
    // whole cache just to close a part of it.
    if (TListaCds::ExisteObjeto())
        TListaCds::GetInstance().cdsCheque.Close();
}

void TTransacao::Salvar()
{
    // Numbers that a failed save handed out may be somebody else's at the next attempt.
    std::vector<TConta> antes;
    // Whole copies, because saving changes more than the codes: dates, persons, cheques and titles
    // are filled in along the way.
    for (const TConta *conta : Contas())
        antes.push_back(*conta);

    Tentar("Erro ao tentar salvar a transação! ", [this] {
        GravarAcerto(*this);
        for (const auto &[lista, lado] : Lados)
            for (TConta &conta : this->*lista)
                GravarConta(*this, conta, lado);
        // Runs after the lines are written and in the same database transaction, so an exception
        // here undoes the whole save. Its warnings don't hinder the commit.
        for (const auto &aviso : nFprContabilizar::Gerar({CodigoEscrit, gcMovimentacao, CodigoTransacao}))
            ListaMensagens.push_back({aviso.Texto, ntMsgAviso});
    });
    if (OperacaoSucesso)
        return;
    // The code is given up too, so that the object doesn't point to a settlement that wasn't
    // stored. CodigoTransacaoRecriar stays, and another attempt uses it again.
    CodigoTransacao = 0;
    // Saving neither adds nor removes lines, so Contas() gives them in the same order as when they
    // were copied.
    auto anterior = antes.begin();
    for (TConta *conta : Contas())
        *conta = *anterior++;
}

void TTransacao::Deletar()
{
    // Needs just the office, the code and RemoverCheques. The object keeps its contents
    // afterwards.
    Tentar("Erro ao tentar remover a transação! ", [this] { Excluir(*this); });
}

bool TTransacao::Carregar()
{
    // Copied before Clear, which wipes the office and the code that the queries below still need.
    const VariantList chave{CodigoEscrit, CodigoTransacao};
    const auto acertos = ExecutarSQL(QString("select * from FPRACERTO where ") + DoAcerto, chave);
    // Happens even if nothing was found, so a false result leaves an empty transaction and not the
    // former one.
    Clear();
    if (acertos->IsEmpty())
        return false;
    const TnClientDataSet &acerto = *acertos;
    CodigoEscrit = acerto["CODIGOESCRIT"].AsInteger();
    CodigoTransacao = acerto["CODIGOACERTO"].AsInteger();
    CodigoRemessa = acerto["CODIGOREMESSA"].AsInteger();
    CodigoContaBanc = acerto["CODIGOCONTABANC"].AsInteger();
    DataTransacao = acerto["DATAACERTO"].AsDateTime();
    TipoAcerto = TTipoAcerto(acerto["TIPOACERTO"].AsInteger());
    FinalidadeAcerto = TFinalidadeAcerto(acerto["FINALIDADEACERTO"].AsInteger());
    CodigoPessoaFin = acerto["CODIGOPESSOAFIN"].AsInteger();
    EhVendaParcela = acerto["EHVENDAPARCELA"].AsBoolean();
    OrigemDado = int(acerto["ORIGEMDADO"].AsInteger());
    TotalOrigem = acerto["VALORACERTO"].AsFloat();

    const auto caixas = ExecutarSQL("select C.*, A.ORIGEMCAIXA from FPRACERTOCX A "
                                    "join FPRCAIXA C on C.CODIGOESCRIT = A.CODIGOESCRIT and C.CODIGOCAIXA = A.CODIGOCAIXA "
                                    "where A.CODIGOESCRIT = :ESCRIT and A.CODIGOACERTO = :ACERTO order by C.CODIGOCAIXA",
                                    chave);
    caixas->ForEach([&] {
        // Puts the line into the list whose number it carries; a number that isn't in Lados puts
        // it into none.
        for (const auto &[lista, lado] : Lados)
            if ((*caixas)["ORIGEMCAIXA"].AsInteger() == lado)
                (this->*lista).push_back(LerConta(*this, *caixas));
    });
    // These and the titles come last, as they look their lines up by CodigoCaixa. LerLinks also
    // needs the type, purpose and EhVendaParcela read above.
    LerRateios(*this);
    LerCheques(*this);
    LerLinks(*this);
    nFprBaixaTitulo::CarregarTitulos(*this);
    return true;
}

}
