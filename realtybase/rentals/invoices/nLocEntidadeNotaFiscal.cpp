/*
 * Issues the service invoices of rental fees, cancels them and reads stored ones back. Issuing and
 * reading share one path in the base list, which validates, loads the datasets, fills
 * ListaNotaFiscal from them and then drops them; the two derived lists supply their own steps.
 * Issuing groups the uninvoiced receipt lines by person, computes the taxes, and stores the
 * invoices and marks the receipts in one transaction. The same filter feeds the sums and the
 * marks, and the marks depend on what was read being still true. Cancelling undoes the marks, so
 * that the lines can be invoiced again.
 */
#include "nLocEntidadeNotaFiscal.h"
#include "nDateUtil.h"
#include "nInserirLinhas.h"
#include "nMensagens.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "zIriSFuncoes_U.h"
#include <QScopeGuard>
#include <map>
#include <span>

using namespace zIriTipos;
using zIriSFuncoes_U::NomeCampoImposto;

namespace nLocEntidadeNotaFiscal {

namespace {

constexpr char nFinSServicoNotaDataMaior[] = "Já existe nota fiscal emitida em %1, depois da data de emissão informada.";
constexpr TnTipoImposto ImpostosDoServico[] = {ipIrrf, ipPis, ipCofins, ipCsll, ipIss};

/// PIS, COFINS and CSLL are withheld by companies only, and only above a limit.
TnLocNotaFiscalImposto CalcularImposto(TnTipoImposto tipo, double base, double aliquota, const TnLocClienteNota &cliente)
{
    constexpr int Cnpj = 2;
    constexpr double Limite = 5000;
    const bool contribuicao = tipo == ipPis || tipo == ipCofins || tipo == ipCsll;
    // The limit is compared with the base, not with the tax, and a base of exactly 5000 is still
    // exempt. For a company, 6000 at 3% gives 180. An exempt tax comes back with its type alone,
    // so the caller still gets a row to store for it.
    if (aliquota <= 0 || (contribuicao && (cliente.TipoInscrFederal != Cnpj || base <= Limite)))
        return {tipo};
    return {tipo, base, aliquota, RoundValor(base * aliquota / 100)};
}

/// Many rows with each statement: a month has thousands of invoices, and each has a row for every tax.
void Gravar(int64_t escritorio, const std::vector<TnLocNotaFiscal> &notas)
{
    // The three key columns are appended to the names here and their values to each row below,
    // both at the end and in the same order. A caller therefore lists its own columns only, and
    // its values must follow the order of those names.
    const auto gravar = [&](const char *tabela, QStringList colunas, const auto &linhasDe) {
        TnInserirLinhas linhas(tabela, colunas << "CODIGOESCRIT" << "SERIENOTASERV" << "NUMERONOTASERV");
        for (const TnLocNotaFiscal &nota : notas)
            for (VariantList &valores : linhasDe(nota)) {
                valores.insert(valores.end(), {escritorio, nota.SerieNotaServ, nota.NumeroNotaServ});
                linhas.Incluir(valores);
            }
        linhas.Concluir();
    };
    // The invoices go in before their items and taxes, which refer to them by office, series and
    // number.
    gravar(
        "NOTASERVICO",
        {"CODIGOPESSOAFIN", "DATAEMISSAONOTA", "PERIODONOTA", "CANCELADANOTA", "OBSERVNOTA", "VALORBRUTO", "VALORIMPOSTO", "VALORLIQUIDO"},
        [](const TnLocNotaFiscal &nota) {
            // One row for each invoice. It starts as not cancelled with "0", the value that the
            // date check and the listing filter on. The note is cut to 200 characters here, while
            // the list in memory keeps it whole.
            return std::vector<VariantList>{{nota.Cliente.CodigoCliente, nota.DataEmissao.Data(), nota.PeriodoNota, "0",
                                             nota.ObservacaoNota.left(200), nota.ValorBruto, nota.ValorImposto, nota.ValorLiquido}};
        });
    gravar("NOTASERVICOITEM", {"ITEMNOTASERV", "CODIGOSERVICONOTA", "OBSERVNOTAITEM", "VALORSERVICONOTA"}, [](const TnLocNotaFiscal &nota) {
        // Items are numbered from 1 within each invoice: the size is read before the push, so the
        // first gets 0 + 1. The listing sorts by this number and so shows them in the order of the
        // services.
        std::vector<VariantList> itens;
        for (const TnLocNotaFiscalItem &item : nota.ItemNota)
            itens.push_back({int64_t(itens.size()) + 1, item.CodigoServicoNota, item.ObservacaoNotaItem.left(20), item.ValorServicoNota});
        return itens;
    });
    gravar("NOTASERVICOIMPOSTO", {"TIPOIMPOSTO", "BASEIMPOSTO", "ALIQUOTAIMPOSTO", "VALORIMPOSTO"}, [](const TnLocNotaFiscal &nota) {
        std::vector<VariantList> impostos;
        for (const TnLocNotaFiscalImposto &imposto : nota.Imposto)
            impostos.push_back({imposto.TipoImposto, imposto.BaseImposto, imposto.AliquotaImposto, imposto.ValorImposto});
        return impostos;
    });
}

/// The number that a row of a receipt gets, when the column has the value that was read.
struct TnMarca {
    // Valor is compared with a column that the caller of Marcar picks: the SEQ of a receipt line,
    // or the invoice number that the receipt had when it was read, with 0 standing for none.
    int64_t Recibo, Valor, Numero;
};

/// Many rows with each statement. Answers which ones aren't as they were read.
std::vector<TnMarca> Marcar(const char *tabela, const char *coluna, std::span<const TnMarca> marcas, int64_t escritorio,
                            const QString &serie)
{
    constexpr size_t PorVez = 100;
    std::vector<TnMarca> outras;
    // 250 marks go as 100, 100 and 50. The step is capped by what is left, because a subspan that
    // starts past the end is undefined.
    for (; !marcas.empty(); marcas = marcas.subspan(std::min(PorVez, marcas.size()))) {
        const auto lote = marcas.first(std::min(PorVez, marcas.size()));
        QStringList linhas;
        for (const TnMarca &m : lote)
            linhas << QString("select %1 RECIBO, %2 VALOR, %3 NUMERO from RDB$DATABASE").arg(m.Recibo).arg(m.Valor).arg(m.Numero);
        // The comparison and the update are one statement, so a row whose column has changed since
        // it was read is left as it is and lowers the count. The coalesce lets a null column match
        // a mark with 0.
        const int64_t marcadas =
            ExecutarSQLDireto(QString("merge into %1 D using (%2) M on D.CODIGOESCRIT = :ESCRIT and D.CODIGORECIBO = M.RECIBO "
                                      "and coalesce(D.%3, 0) = M.VALOR "
                                      "when matched then update set SERIENOTASERV = :SERIE, NUMERONOTASERV = M.NUMERO")
                                  .arg(tabela, linhas.join(" union all "), coluna),
                              {escritorio, serie});
        // The count tells only that some rows were missed, not which. Just in that case is each
        // mark of the batch looked up, and those whose row doesn't bear the new series and number
        // are answered.
        if (marcadas < std::ssize(lote))
            std::ranges::copy_if(lote, std::back_inserter(outras), [&](const TnMarca &m) {
                return !PegarTemRegistro(
                    tabela, "CODIGOESCRIT = :ESCRIT and CODIGORECIBO = :RECIBO and SERIENOTASERV = :SERIE and NUMERONOTASERV = :NUMERO",
                    {escritorio, m.Recibo, serie, m.Numero});
            });
    }
    return outras;
}

// Serves both the services grouped by person and the stored invoices, so both queries must select
// these four columns under these names. E-mail, phone and address come from the second query only
// and are filled there.
TnLocClienteNota LerCliente(const TnClientDataSet &linha)
{
    return {linha["CODIGOPESSOAFIN"].AsInteger(), linha["NOME"].AsString(), linha["INSCFEDERAL"].AsString(),
            int(linha["TIPOINSCFEDERAL"].AsInteger())};
}

// A subquery for one column, to be placed in a select where N is the invoice. The argument is both
// ends of the range, as in "0 and 4"; the lowest contact type wins, then the lowest code.
QString PrimeiroContato(const char *tipos)
{
    return QString("(select C.VALOR from PESSOACONTATO C where C.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN and C.TIPOCONTATO between %1 "
                   "order by C.TIPOCONTATO, C.CODIGOPESSOACONTATO {LIMIT(1)})")
        .arg(tipos);
}

}

// Raises when the invoice doesn't exist or is already cancelled. The invoice and its items stay
// stored; only the flag changes and the receipts are released, all in one transaction.
void CancelarNotaServico(int64_t codigoEscrit, const QString &serie, int64_t numero)
{
    const VariantList chave{codigoEscrit, serie, numero};
    const QString daNota = "CODIGOESCRIT = :ESCRIT and SERIENOTASERV = :SERIE and NUMERONOTASERV = :NUMERO";
    TnTransacao transacao;
    // The condition on the flag makes the update itself the test: no row changed means there was
    // nothing to cancel, and the exception leaves before any receipt is touched.
    if (UpDateValorCampo("NOTASERVICO", "CANCELADANOTA", "1", daNota + " and coalesce(CANCELADANOTA, '0') = '0'", chave) == 0)
        throw Exception(QString("A nota %1 %2 não foi localizada, ou já está cancelada.").arg(serie).arg(numero));
    // As their indexes have it: most lines have no invoice, and would be read all.
    const QString comANota = daNota + " and SERIENOTASERV || ' ' || NUMERONOTASERV = :NOTA";
    // The same key again as a single text, for the indexed expression: series A and number 15 give
    // "A 15". The blank between them must match the one in the condition.
    VariantList comNota = chave;
    comNota.push_back(QString("%1 %2").arg(serie).arg(numero));
    // Lines must be released before the receipts are updated, since the receipt's new number is
    // looked up among the lines that still have one.
    ExecutarSQLDireto("update RECIBOEVENTO set SERIENOTASERV = null, NUMERONOTASERV = null where " + comANota, comNota);
    // Other lines of a receipt may have another invoice.
    const char *outra = "(select E.%1 from RECIBOEVENTO E where E.CODIGOESCRIT = R.CODIGOESCRIT and E.CODIGORECIBO = R.CODIGORECIBO "
                        "and E.NUMERONOTASERV is not null order by E.NUMERONOTASERV desc, E.SERIENOTASERV {LIMIT(1)})";
    // Both subqueries use the same order, so series and number come from the same invoice. If a
    // receipt bears 15 and another of its lines has 12, cancelling 15 leaves it with 12; with no
    // other invoice both columns become null. Cancelling 12 instead doesn't touch the receipt,
    // which bears 15.
    ExecutarSQLDireto(QString("update RECIBO R set SERIENOTASERV = %1, NUMERONOTASERV = %2 where ")
                              .arg(QString(outra).arg("SERIENOTASERV"), QString(outra).arg("NUMERONOTASERV"))
                          + comANota,
                      comNota);
    transacao.Commit();
}

QString TnLocEnderecoClienteNota::DescrLogradouroCompleto() const
{
    // Parts made of blanks only are turned into empty text, so that they count as missing. A
    // number of zero or less is written as S/N.
    const auto seTiver = [](const QString &texto) { return Trim(texto).isEmpty() ? QString() : texto; };
    return TemDados({}, seTiver(TipoLogradouro), " ") + seTiver(Logradouro) + (Numero > 0 ? QString(" %1").arg(Numero) : QString(" S/N "))
        + TemDados(" - ", seTiver(Complemento));
}

// Any operation other than opGerar gets the list that only reads. The caller owns the result.
std::unique_ptr<TnLocListaNotaFiscal> TnFactoryNotaFiscal::NovaListaNotaFiscal(TnOperacaoNotaFiscal operacao)
{
    if (operacao == opGerar)
        return std::make_unique<TnLocListaGerarNotaFiscal>();
    return std::make_unique<TnLocListaConsultarNotaFiscal>();
}

TnLocListaNotaFiscal::TnLocListaNotaFiscal() = default;
TnLocListaNotaFiscal::~TnLocListaNotaFiscal() = default;

// The list is emptied before the validation, so a refused run leaves no invoices of an earlier
// one. Derived classes change the steps, not their order.
void TnLocListaNotaFiscal::GerarDadosNotaFiscal()
{
    ListaNotaFiscal.clear();
    if (!ValidarPodeGerarDadoNotaFiscal())
        return;
    progresso = CriarProgresso();
    // Runs on every way out from here, also when loading finds nothing or a step raises. The
    // datasets are needed only while the list is filled, and the progress must exist until then
    // because the steps report to it.
    const auto fim = qScopeGuard([this] {
        DestruirCursorDado();
        progresso.reset();
    });
    if (CarregarDados())
        PopularListaNotaFiscal();
}

// Clears the messages of the previous run. An override has to call this first, or its own messages
// would be mixed with old ones or wiped.
bool TnLocListaNotaFiscal::ValidarPodeGerarDadoNotaFiscal()
{
    if (MsgLista)
        MsgLista->Clear();
    return true;
}

// ---- new invoices

TnLocListaGerarNotaFiscal::TnLocListaGerarNotaFiscal() = default;
TnLocListaGerarNotaFiscal::~TnLocListaGerarNotaFiscal() = default;

// The message list is optional; without one the text is dropped and the run goes on.
void TnLocListaGerarNotaFiscal::AddMensagem(TnTipoMensagem tipo, const QString &texto) const
{
    if (MsgLista)
        MsgLista->Add(tipo, texto);
}

bool TnLocListaGerarNotaFiscal::ValidarPodeGerarDadoNotaFiscal()
{
    TnLocListaNotaFiscal::ValidarPodeGerarDadoNotaFiscal();
    // Invoices must be issued in order of date. Cancelled ones don't count, so cancelling the
    // latest allows an earlier date again. An issue date equal to the last one passes.
    const TDateTime ultima =
        PegarValorCampo("NOTASERVICO", "max(DATAEMISSAONOTA)", "CODIGOESCRIT = :ESCRIT and CANCELADANOTA = '0'", {CodigoEscrit})
            .AsDateTime();
    if (ultima > DataEmissao)
        AddMensagem(ntMsgErro, QString(nFinSServicoNotaDataMaior).arg(FormatDateTime("dd/mm/yyyy", ultima)));
    return ultima <= DataEmissao;
}

bool TnLocListaGerarNotaFiscal::CarregarDados()
{
    // Shared by both queries below, so the lines that are marked are the same ones that were
    // summed. A receipt comes in if it has no invoice, or if some line of it has one and others
    // are still free; one that bears a number while none of its lines does stays out. With
    // miNotaUnica the person is the one whose code equals the office's, which gathers all owners
    // in a single invoice.
    const QString linhas = QString(R"(
        from RECIBO RE
            join RECIBOEVENTO EV on EV.CODIGOESCRIT = RE.CODIGOESCRIT and EV.CODIGORECIBO = RE.CODIGORECIBO and EV.TIPOPESSOA = 1
            join EVENTO VE on VE.CODIGOEVENTO = EV.CODIGOEVENTO
            join SERVICONOTAFISCAL S on S.CODIGOSERVICONOTA = VE.CODIGOSERVICONOTA
            join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = %1
        where RE.CODIGOESCRIT = :ESCRIT and RE.DTREFERENCIA between :DE and :ATE and EV.NUMERONOTASERV is null
            and (RE.NUMERONOTASERV is null or exists (select 1 from RECIBOEVENTO O where O.CODIGOESCRIT = RE.CODIGOESCRIT
                    and O.CODIGORECIBO = RE.CODIGORECIBO and O.NUMERONOTASERV is not null)))")
                               .arg(TipoNotaEmitir == miNotaUnica ? "RE.CODIGOESCRIT" : "EV.CODIGOPESSOAFIN")
        + FiltroInclusion("EV.CODIGOPESSOAFIN", CodigoCliente) + FiltroInclusion("VE.CODIGOSERVICONOTA", CodigoServicoNota);
    const VariantList valores{CodigoEscrit, DataInicial, DataFinal};

    progresso->ConfigurarProgressoTotal(0, 3, "Buscando dados de recibos...");
    // MarcarRecibos reads these columns by position, and relies on the order by person to decide
    // which invoice a shared receipt keeps.
    recibos = ExecutarSQL("select P.CODIGOPESSOAFIN, RE.CODIGORECIBO, EV.SEQ, RE.NUMERONOTASERV" + linhas + " order by 1, 2, 3", valores);
    if (recibos->IsEmpty()) {
        AddMensagem(ntMsgInformacao, "Nenhum recibo encontrado para emissão da nota fiscal.");
        return false;
    }
    progresso->IncProgressoTotal("Buscando configuração da empresa...");
    // The filter on the flag makes an empty result mean that this office doesn't issue rental
    // invoices. The row found also holds the tax rates for GerarNota.
    configuracao =
        ExecutarSQL("select * from EMPRESACONFIGURACAO where CODIGOESCRIT = :ESCRIT and EMITIRNOTALOCACAO = '1'", {CodigoEscrit});
    if (configuracao->IsEmpty()) {
        AddMensagem(ntMsgInformacao,
                    "Empresa configurada para não emitir nota fiscal, verifique as configurações em: Configurações / Gerais da Empresa");
        return false;
    }
    progresso->IncProgressoTotal("Buscando dados eventos de proprietário...");
    // Used in both the select and the group by, which must agree. The order by person is what lets
    // GerarNota take one person's services as a run of adjacent rows.
    const QString grupo = "P.CODIGOPESSOAFIN, S.CODIGOSERVICONOTA, P.NOME, P.INSCFEDERAL, P.TIPOINSCFEDERAL, S.DESCRSERVICONOTA, "
                          "S.COMPLDESCRSERVICO, S.CALCULARIRRF, S.CALCULARPIS, S.CALCULARCOFINS, S.CALCULARCSLL, S.CALCULARISS";
    // Operation 1 counts against the fees: 300 of fees and 50 with operation 1 give 250 for the
    // service.
    servicos = ExecutarSQL("select " + grupo + ", sum(case when EV.OPERACAO = 1 then -EV.VLRLANC else EV.VLRLANC end) VLRLANC" + linhas
                               + " group by " + grupo + " order by 1, 2",
                           valores);
    return true;
}

void TnLocListaGerarNotaFiscal::DestruirCursorDado() { recibos = nullptr, configuracao = nullptr, servicos = nullptr; }

void TnLocListaGerarNotaFiscal::PopularListaNotaFiscal()
{
    // Keeps the first number from before the generation advances it. If generating or storing
    // raises, the list is emptied and the number put back, so it never shows invoices that weren't
    // committed. After success the number stays at the next one to use.
    auto desistir = qScopeGuard([this, primeiro = NumeroInicialNotaServ] {
        ListaNotaFiscal.clear();
        NumeroInicialNotaServ = primeiro;
    });
    GerarListaNotaFiscal();
    SalvarNotaFiscalDB();
    desistir.dismiss();
}

void TnLocListaGerarNotaFiscal::GerarListaNotaFiscal()
{
    progresso->ConfigurarProgressoTotal(*servicos, "Gerando notas fiscais...");
    // There is no Next here: GerarNota moves past all rows of its person, also for an invoice that
    // is then discarded.
    while (!servicos->Eof()) {
        TnLocNotaFiscal nota = GerarNota();
        if (nota.ValorBruto <= 0) { // its lines wait for the next fees
            AddMensagem(ntMsgAviso,
                        QString("%1 não tem nota: as devoluções de taxas chegam ao valor delas. Para descontá-las das próximas taxas, "
                                "inclua este período no da próxima nota.")
                            .arg(nota.Cliente.NomeRazaoSocial));
            continue;
        }
        ListaNotaFiscal.push_back(std::move(nota));
        // Only invoices that are kept use up a number. Starting at 100, with three persons of whom
        // the second has nothing to bill, the numbers are 100 and 101, and 102 is next.
        ++NumeroInicialNotaServ;
    }
}

/// Takes all services of the current person.
TnLocNotaFiscal TnLocListaGerarNotaFiscal::GerarNota()
{
    const TnClientDataSet &s = *servicos, &cfg = *configuracao;
    TnLocNotaFiscal nota{SerieNotaServ, NumeroInicialNotaServ, DataEmissao, PeriodoNota, ObservacaoNota};
    nota.Cliente = LerCliente(s);
    std::map<TnTipoImposto, double> bases;
    // The dataset is advanced through servicos, while s is a read-only view of the same rows. On
    // return it stands at the first row of the next person, or at the end.
    for (; !s.Eof() && s["CODIGOPESSOAFIN"].AsInteger() == nota.Cliente.CodigoCliente; servicos->Next(), progresso->IncProgressoTotal()) {
        const double valor = s["VLRLANC"].AsFloat();
        // The service's description may hold these two marks in any letter case; they are filled
        // in with the issue date and the period of this run.
        const QString observacao = Trim(s["COMPLDESCRSERVICO"].AsString())
                                       .replace("[DicDataEmissao]", FormatDateTime("dd/mm/yyyy", DataEmissao), Qt::CaseInsensitive)
                                       .replace("[DicPeriodoNota]", PeriodoNota, Qt::CaseInsensitive);
        nota.ItemNota.push_back({s["CODIGOSERVICONOTA"].AsInteger(), s["DESCRSERVICONOTA"].AsString(), observacao, valor});
        nota.ValorBruto = RoundValor(nota.ValorBruto + valor);
        // Each tax has its own base, the sum of only those services that are flagged for it, so a
        // base may be smaller than the gross value.
        for (const TnTipoImposto tipo : ImpostosDoServico)
            if (s["CALCULAR" + NomeCampoImposto(tipo)].AsBoolean())
                bases[tipo] = RoundValor(bases[tipo] + valor);
    }

    for (const TnTipoImposto tipo : ImpostosDoServico)
        nota.Imposto.push_back(CalcularImposto(tipo, bases[tipo], cfg["LOCALIQ" + NomeCampoImposto(tipo)].AsFloat(), nota.Cliente));
    // Uses the base and rate of ISS, as a separate type. When the office's settings don't have it
    // withheld, the rate of 0 makes CalcularImposto answer an empty row.
    nota.Imposto.push_back(
        CalcularImposto(ipIssRetido, bases[ipIss], cfg["LOCALIQISSRETIDO"].AsBoolean() ? cfg["LOCALIQISS"].AsFloat() : 0, nota.Cliente));
    // For a company with a gross value and bases of 6000, and rates of 1.5, 0.65, 3 and 1% for
    // IRRF, PIS, COFINS and CSLL, this sums 90 + 39 + 180 + 60 = 369, and the net value is 5631.
    // ISS at 5% is stored as 300 but not deducted, unless withheld too, which gives 669 and 5331.
    for (const TnLocNotaFiscalImposto &imposto : nota.Imposto)
        if (imposto.TipoImposto != ipIss) // the office pays that one itself
            nota.ValorImposto = RoundValor(nota.ValorImposto + imposto.ValorImposto);
    nota.ValorLiquido = RoundValor(nota.ValorBruto - nota.ValorImposto);
    return nota;
}

void TnLocListaGerarNotaFiscal::SalvarNotaFiscalDB()
{
    progresso->ConfigurarProgressoTotal(0, 2, "Gravando dados no banco de dados...");
    // Invoices and marks stand or fall together: if a receipt can't be marked, the exception
    // leaves before the commit.
    TnTransacao transacao;
    Gravar(CodigoEscrit, ListaNotaFiscal);
    progresso->IncProgressoTotal();
    MarcarRecibos();
    transacao.Commit();
}

/// A receipt of several owners gets the invoice of the last of them.
void TnLocListaGerarNotaFiscal::MarcarRecibos()
{
    std::map<int64_t, int64_t> porPessoa;
    for (const TnLocNotaFiscal &nota : ListaNotaFiscal)
        porPessoa[nota.Cliente.CodigoCliente] = nota.NumeroNotaServ;
    std::vector<TnMarca> linhas;
    std::map<int64_t, TnMarca> porRecibo;
    // Persons whose invoice was discarded aren't in porPessoa, so their lines stay free for a
    // later run. Rows come by ascending person, and each overwrites the receipt's entry, which
    // leaves one mark per receipt with the last person's number.
    recibos->ForEach([&] {
        const auto nota = porPessoa.find(recibos->Fields(0).AsInteger());
        if (nota == porPessoa.end())
            return;
        const int64_t recibo = recibos->Fields(1).AsInteger();
        linhas.push_back({recibo, recibos->Fields(2).AsInteger(), nota->second});
        porRecibo[recibo] = {recibo, recibos->Fields(3).AsInteger(), nota->second};
    });
    Marcar("RECIBOEVENTO", "SEQ", linhas, CodigoEscrit, SerieNotaServ);
    std::vector<TnMarca> inteiros;
    for (const auto &[recibo, marca] : porRecibo)
        inteiros.push_back(marca);
    // Invoicing any line also renumbers its receipt, so a receipt that no longer has the number
    // read at the start was changed meanwhile. Raising here undoes the whole run instead of
    // billing the same fees twice.
    for (const TnMarca &outra : Marcar("RECIBO", "NUMERONOTASERV", inteiros, CodigoEscrit, SerieNotaServ))
        throw Exception(QString("O recibo %1 acaba de ser faturado ou excluído por outra pessoa. Execute de novo.").arg(outra.Recibo));
}

// ---- stored invoices

TnLocListaConsultarNotaFiscal::TnLocListaConsultarNotaFiscal() = default;
TnLocListaConsultarNotaFiscal::~TnLocListaConsultarNotaFiscal() = default;

bool TnLocListaConsultarNotaFiscal::CarregarDados()
{
    QString onde = " where N.CODIGOESCRIT = :ESCRIT and N.CANCELADANOTA = '0'";
    VariantList valores{CodigoEscrit};
    // Condition and value are added together, and the parameter is named after the count of values
    // so far. The office is already there, so the first filter is :P1 and the next :P2, whichever
    // of them were asked for.
    const auto restringir = [&](bool pedido, const char *condicao, const Variant &valor) {
        if (pedido) {
            onde += QString(" and N.%1 :P%2").arg(condicao).arg(valores.size());
            valores.push_back(valor);
        }
    };
    // An empty date, a blank series or a number of zero or less means no limit on that side.
    restringir(bool(DataInicial), "DATAEMISSAONOTA >=", DataInicial);
    restringir(bool(DataFinal), "DATAEMISSAONOTA <=", DataFinal);
    restringir(!Trim(SerieNotaServ).isEmpty(), "SERIENOTASERV =", SerieNotaServ);
    restringir(NumeroInicialNotaServ > 0, "NUMERONOTASERV >=", NumeroInicialNotaServ);
    restringir(NumeroFinalNotaServ > 0, "NUMERONOTASERV <=", NumeroFinalNotaServ);

    // Left joins keep an invoice in the list even if its person or address isn't found. Of the
    // addresses flagged as PADRAO, the one with the lowest SEQ is taken, so that a person with
    // several doesn't repeat the invoice.
    notas = ExecutarSQL("select N.*, P.NOME, P.INSCFEDERAL, P.TIPOINSCFEDERAL, PE.COMPLEMENTO, PE.NRENDERECO, E.DSTIPOLOGRADORO, "
                        "E.NOMELOGRADORO, E.NOMEBAIRRO, E.NOMEMUNICIPIO, E.SIGLAESTADO, E.CEP, "
                            + PrimeiroContato("0 and 4") + " FONE, " + PrimeiroContato("7 and 9") + R"( EMAIL
        from NOTASERVICO N
            left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN
            left join PESSOAENDERECO PE on PE.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN
                and PE.SEQ = (select min(O.SEQ) from PESSOAENDERECO O where O.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN and O.PADRAO = '1')
            left join VENDERECO E on E.CODIGOENDERECO = PE.CODIGOENDERECO)"
                            + onde + " order by N.SERIENOTASERV, N.NUMERONOTASERV",
                        valores);
    if (notas->IsEmpty())
        return false;
    // Loads the details of all listed invoices with one query, by repeating the same condition and
    // values on N, rather than one query for each invoice.
    const auto detalhe = [&](const QString &colunas, const char *tabela, const char *juncao, const char *ordem) {
        auto linhas = ExecutarSQL(QString("select %1 from NOTASERVICO N join %2 D on D.CODIGOESCRIT = N.CODIGOESCRIT "
                                          "and D.SERIENOTASERV = N.SERIENOTASERV and D.NUMERONOTASERV = N.NUMERONOTASERV %3")
                                          .arg(colunas, tabela, juncao)
                                      + onde,
                                  valores);
        // Series and number must lead the index, since SetRange picks an invoice's rows by these
        // two; the last column gives the order within it.
        linhas->SetIndexFieldNames(QString("SERIENOTASERV;NUMERONOTASERV;") + ordem);
        return linhas;
    };
    itens = detalhe("D.*, S.DESCRSERVICONOTA", "NOTASERVICOITEM",
                    "left join SERVICONOTAFISCAL S on S.CODIGOSERVICONOTA = D.CODIGOSERVICONOTA", "ITEMNOTASERV");
    impostos = detalhe("D.*", "NOTASERVICOIMPOSTO", "", "TIPOIMPOSTO");
    return true;
}

void TnLocListaConsultarNotaFiscal::DestruirCursorDado() { notas = nullptr, itens = nullptr, impostos = nullptr; }

void TnLocListaConsultarNotaFiscal::PopularListaNotaFiscal()
{
    const TnClientDataSet &n = *notas, &i = *itens, &t = *impostos;
    const auto texto = [&](const char *coluna) { return n[coluna].AsString(); };
    for (; !n.Eof(); notas->Next()) {
        TnLocNotaFiscal nota{texto("SERIENOTASERV"),
                             n["NUMERONOTASERV"].AsInteger(),
                             n["DATAEMISSAONOTA"].AsDateTime(),
                             texto("PERIODONOTA"),
                             texto("OBSERVNOTA"),
                             n["CANCELADANOTA"].AsBoolean(),
                             n["VALORBRUTO"].AsFloat(),
                             n["VALORIMPOSTO"].AsFloat(),
                             n["VALORLIQUIDO"].AsFloat(),
                             LerCliente(n)};
        nota.Cliente.Email = texto("EMAIL");
        nota.Cliente.Fone = texto("FONE");
        nota.Cliente.Endereco = {texto("DSTIPOLOGRADORO"),
                                 texto("NOMELOGRADORO"),
                                 VarToIntDef(texto("NRENDERECO")),
                                 texto("COMPLEMENTO"),
                                 texto("NOMEBAIRRO"),
                                 texto("NOMEMUNICIPIO"),
                                 texto("SIGLAESTADO"),
                                 texto("CEP")};
        // Narrows the items to the current invoice, so the ForEach below visits only its rows. The
        // taxes are narrowed the same way. An invoice without details just gets empty lists.
        itens->SetRange({nota.SerieNotaServ, nota.NumeroNotaServ});
        itens->ForEach([&] {
            nota.ItemNota.push_back({i["CODIGOSERVICONOTA"].AsInteger(), i["DESCRSERVICONOTA"].AsString(), i["OBSERVNOTAITEM"].AsString(),
                                     i["VALORSERVICONOTA"].AsFloat()});
        });
        impostos->SetRange({nota.SerieNotaServ, nota.NumeroNotaServ});
        impostos->ForEach([&] {
            nota.Imposto.push_back({TnTipoImposto(t["TIPOIMPOSTO"].AsInteger()), t["BASEIMPOSTO"].AsFloat(), t["ALIQUOTAIMPOSTO"].AsFloat(),
                                    t["VALORIMPOSTO"].AsFloat()});
        });
        ListaNotaFiscal.push_back(std::move(nota));
    }
}

}
