/*
 * Records, deletes, settles and takes back the four kinds of titles of a sale with the same steps
 * for all. The kind of the list picks a row of Especies, which gives tables, registries and
 * wording; ColunasDoTitulo and ColunasDaBaixa choose the columns that differ. Saving, deleting,
 * settling and cancelling run through EmTransacao, so one failing title undoes the work on the
 * whole list, while a receipt may fail alone. Two free functions carry the cancellation of a sale
 * and a change of payer over to its titles by direct SQL.
 */
#include "nVenEntidadeTitulo.h"
#include "nCodigoOuNulo.h"
#include "nDMClientDataSet.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nFprTipos;
using namespace nVenTipos;
using nFprEntidadeTitulo::TnTitulosFinanceiro;

namespace nVenEntidadeTitulo {

namespace {

/// The registries and the words of a kind of titles.
struct TnEspecie {
    TnTabelasVenda Tabelas;
    // A null name switches a step off: without Cadastro SalvarParcelas records nothing, and
    // without CadastroRecibo BaixarTitulos makes no receipt.
    const char *Cadastro, *CadastroBaixa, *CadastroRecibo; ///< the links of receipts have the name of theirs with "Baixa"
    const char *Nome, *NomeAoCancelar;
    const char *Salvando, *Baixando, *Cancelando, *Atualizando;
};
// TnTipoParcela is the index, so the rows must keep the order of its values: instalments,
// commissions to receive, transfers, commissions to pay. The last member of Tabelas is PorPessoa,
// true for transfers alone.
constexpr TnEspecie Especies[] = {
    {{"VENDAPARCELARECEBER", "VENDAPARCELARECEBERBAIXA", "FPRACERTOCXVPR", "CODIGOPARCELA", "SITUACAO", false},
     "TnVenDMVendaParcelaReceber",
     "TnVenDMVendaParcelaReceberBaixa",
     "TnVenDMReciboRecebParcela",
     "Parcela ",
     "Parcela ",
     "Salvando Parcela ",
     "Baixando Parcela ",
     "Cancelando Pagamento Parcela ",
     "Atualizando Situação Parcela "},
    {{"VENDACOMISSAORECEBER", "VENDACOMISSAORECEBERBAIXA", "FPRACERTOCXVCR", "CODIGOCOMISSAOREC", "SITUACAODOC", false},
     "TnVenDMVendaComissaoReceber",
     "TnVenDMVendaComissaoReceberBaixa",
     "TnVenDMReciboRecebtoComissao",
     "Parcela de comissão ",
     "Parcela de recebimento de comissão ",
     "Salvando Parcela de Comissão ",
     "Recebimento de Comissão, Parcela ",
     "Cancelando Recebimento de Comissão",
     "Atualizando Situação Parcela "},
    {{"VENDAPARCELAREPASSE", "VENDAPARCELAREPASSEBAIXA", "FPRACERTOCXVRP", "CODIGOPARCELA", "SITUACAODOC", true},
     "TnVenDMVendaParcelaRepasse",
     "TnVenDMVendaParcelaRepasseBaixa",
     nullptr,
     "Parcela de repasse ",
     "Parcela de repasse ",
     "Salvando Parcela de Repasse ",
     "Baixando Repasse Parcela ",
     "Cancelando Pagamento Parcela ",
     "Atualizando Situação Parcela "},
    {{"VENDACOMISSAOPAGAR", "VENDACOMISSAOPAGARBAIXA", "FPRACERTOCXVCP", "CODIGOCOMISSAOPAG", "SITUACAODOC", false},
     nullptr,
     "TnVenDMVendaComissaoPagarBaixa",
     nullptr,
     "Parcela de comissão ",
     "Parcela de comissão ",
     nullptr,
     "Pagamento de Comissão, Parcela ",
     "Cancelando Pagamento de Comissão, Parcela ",
     "Atualizando situação do Pagamento de Comissão, Parcela "},
};

using TnValores = std::vector<std::pair<const char *, Variant>>;

/// A registry of the desk that is only added to.
class TnGravador {
public:
    TnGravador(const QString &classe, int64_t escritorio) : modulo(ExigirDMNovo<TnDMClientDataSet>(classe))
    {
        modulo->SetEscolha("CODIGOESCRIT", escritorio);
        modulo->SetIgnorarLookup(true);
        // The condition matches no row, so the registry opens empty and nothing already stored is
        // loaded or can be changed through it.
        modulo->Filtrar = "1 = 0";
        modulo->nClientDataSetOpen();
    }

    /// Answers the row as it was stored.
    const TnClientDataSet &Incluir(const TnValores &valores)
    {
        TnEdicao edicao(modulo->nClientDataSet, TnEdicao::Nova);
        for (const auto &[coluna, valor] : valores)
            modulo->Campo(coluna) = valor;
        edicao.Post();
        return modulo->nClientDataSet;
    }

private:
    TnDMPtr<TnDMClientDataSet> modulo;
};

// A title's own sale wins over that of the list, so one list can settle titles of several sales.
// EscritorioDe does the same for the office.
int64_t VendaDe(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t) { return t.Cabecalho > 0 ? t.Cabecalho : lista.Cabecalho; }
int64_t EscritorioDe(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t)
{
    return t.CodigoEscrit > 0 ? t.CodigoEscrit : lista.CodigoEscrit;
}

// One instalment can be passed on to several people, so the key of a transfer needs the person
// too. Without it an update or delete would reach the shares of the others.
TnValores Chave(const TnTabelasVenda &tabelas, int64_t escritorio, int64_t venda, int64_t codigo, int64_t pessoa)
{
    TnValores chave{{"CODIGOESCRIT", escritorio}, {"CODIGOVENDA", venda}, {tabelas.Codigo, codigo}};
    if (tabelas.PorPessoa)
        chave.emplace_back("CODIGOPESSOAFIN", pessoa);
    return chave;
}
// For recording and deleting: office and sale are those of the list, and the title is known by
// CodigoTitulo.
TnValores ChaveAGravar(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t)
{
    return Chave(TabelasDe(lista.TipoParcela), lista.CodigoEscrit, lista.Cabecalho, t.CodigoTitulo, t.CodigoPessoaFin);
}
// For settling and cancelling: office and sale may be the title's own, and the title is known by
// Parcela. A caller that fills only one of the two numbers can use only one of the two keys.
TnValores ChaveABaixar(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t)
{
    return Chave(TabelasDe(lista.TipoParcela), EscritorioDe(lista, t), VendaDe(lista, t), t.Parcela, t.CodigoPessoaFin);
}

TnValores Mais(TnValores valores, const TnValores &outros)
{
    valores.insert(valores.end(), outros.begin(), outros.end());
    return valores;
}

TFieldsWhere Onde(const TnValores &chave)
{
    TFieldsWhere onde;
    for (const auto &[coluna, valor] : chave)
        onde.Add(coluna, valor);
    return onde;
}

// Answers how many rows went; CancelarTitulos learns from it whether the settlement was there.
int64_t Excluir(const char *tabela, const TnValores &chave)
{
    const TFieldsWhere onde = Onde(chave);
    return LimpaRegistro(tabela, onde.Condicao, onde.Valores);
}

void EmTransacao(const char *falha, const TnVenListaTitulos &lista, const std::function<void(TnFraProgresso &)> &acao)
{
    // An empty list is no error: no transaction is opened and no progress is shown.
    if (lista.ListaTitulos.empty())
        return;
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(0, int(lista.ListaTitulos.size()));
    try {
        // Declared inside the try, so on a failure it ends without Commit before the handler
        // builds the message. The changes of all titles are gone by then.
        TnTransacao transacao;
        acao(*progresso);
        transacao.Commit();
    } catch (const std::exception &erro) {
        // The general text comes first and the cause on the next line, as in "Erro ao baixar as
        // parcelas" followed by the title not found.
        throw Exception(QString(falha) + u'\n' + MensagemDe(erro));
    }
}

QString Andamento(const char *texto, const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t)
{
    return QString("%1%2 da Venda %3 ...").arg(texto).arg(t.Parcela).arg(VendaDe(lista, t));
}

void GravarSituacao(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t, TSituacaoDoc situacao, const char *nome)
{
    const TnTabelasVenda &tabelas = TabelasDe(lista.TipoParcela);
    const TFieldsWhere onde = Onde(ChaveABaixar(lista, t));
    // No row touched means the title is not in the database. Throwing here stops the whole list,
    // so no settlement is left without its title.
    if (UpDateValorCampo(tabelas.Titulos, tabelas.Situacao, situacao, onde.Condicao, onde.Valores) == 0)
        throw Exception(
            QString("%1%2 referente a venda %3 não localizada no banco de dados").arg(nome).arg(t.Parcela).arg(VendaDe(lista, t)));
}

// The settlements of a renegotiated title may not be taken back, since reopening it would make the
// debt due twice, here and in the new agreement.
void RecusarNegociado(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t, const char *nome)
{
    const TnTabelasVenda &tabelas = TabelasDe(lista.TipoParcela);
    const TFieldsWhere onde = Onde(ChaveABaixar(lista, t));
    if (PegarValorCampo(tabelas.Titulos, tabelas.Situacao, onde.Condicao, onde.Valores).AsInteger() == sdNegociado)
        throw Exception(
            QString("%1%2 da venda %3 foi renegociada: desfaça a negociação antes.").arg(nome).arg(t.Parcela).arg(VendaDe(lista, t)));
}

// Works from what is stored, so it must run after the settlement was deleted. The answer is never
// sdQuitado, as a settlement has just gone. With parts of 100 and 60, taking back the 100 leaves
// 60 and so sdParcial; taking back both leaves nothing and so sdAberto.
TSituacaoDoc SituacaoPelasBaixas(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t)
{
    // Asked first, because the titles of a cancelled sale must not come due again, whatever is
    // left of their payments.
    if (PegarTemRegistro("VENDA", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and DATACANCELAMENTO is not null",
                         {EscritorioDe(lista, t), VendaDe(lista, t)}))
        return sdCancelado;
    const TFieldsWhere onde = Onde(ChaveABaixar(lista, t));
    // Commissions to pay count the rows, so a settlement of value 0 still keeps them partly paid.
    // For the other kinds it adds nothing, and the title is open.
    const char *resto = lista.TipoParcela == paComissaoPag ? "count(*)" : "sum(VALORBAIXA)";
    return PegarValorCampo(TabelasDe(lista.TipoParcela).Baixas, resto, onde.Condicao, onde.Valores).AsFloat() == 0 ? sdAberto : sdParcial;
}

/// The rate of the special tax regime of developments on that day; missing for a sale outside any development.
Variant AliquotaRet(int64_t escritorio, int64_t venda, TDateTime dia)
{
    // The inner joins give no row for a property outside a development. The rate table is joined
    // to everything by 1 = 1, and as a left join it keeps the development when no rate is set.
    const auto obra = ExecutarSQL(R"(
        select EM.ADESAORET, EM.DATAADESAO, CR.ALIQRET
        from VENDAIMOVEL VI
            join IMOVEL IM on IM.CODIGOESCRIT = VI.CODIGOESCRIT and IM.CODIGOIMOVEL = VI.CODIGOIMOVEL
            join EMPREENDIMENTO EM on EM.CODIGOESCRIT = IM.CODIGOESCRIT and EM.CODIGOEMPREEND = IM.CODIGOEMPREEND
            left join CONFIGRET CR on 1 = 1
        where VI.CODIGOESCRIT = :pCODIGOESCRIT and VI.CODIGOVENDA = :pCODIGOVENDA order by VI.CODIGOIMOVEL)",
                                  {escritorio, venda});
    if (obra->IsEmpty())
        return {};
    const TnClientDataSet &o = *obra;
    // The day of joining counts already: with 11 February and a rate of 4, a payment of the 10th
    // gets 0 and one of the 11th gets 4. With several properties, the one with the lowest code
    // decides.
    return o["ADESAORET"].AsBoolean() && dia >= o["DATAADESAO"].AsDateTime() ? o["ALIQRET"].AsFloat() : 0;
}

// Each return adds the columns that the table of its kind has, so the order of the tests matters:
// transfers leave with the fewest, commissions to receive next, and only instalments reach the
// end. The codes of bill and note are read from the title, so both must have been made before.
TnValores ColunasDoTitulo(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t)
{
    const TnValores comuns =
        Mais(ChaveAGravar(lista, t),
             {{"DATAEMISSAO", lista.DataLcto}, {"DATAVENCIMENTO", t.DataVencto}, {TabelasDe(lista.TipoParcela).Situacao, sdAberto}});
    if (lista.TipoParcela == paRepasse)
        return Mais(comuns, {{"VALORREPASSE", t.Valor}});
    const TnValores aReceber = Mais(comuns, {{"VALOR", t.Valor}, {"CODIGOBOLETO", CodigoOuNulo(t.Boleto.value_or(0))}});
    if (lista.TipoParcela == paComissaoRec)
        return aReceber;
    const TnTitulosVendas &v = DadosDeVenda(t);
    return Mais(aReceber,
                {{"TIPOPROCESSO", t.TipoProcesso},
                 {"NUMEROPROCESSO", t.NumeroProcesso},
                 {"SEQPARCELA", v.SeqParcela},
                 {"VALORACRESCIMOCONTRATUAL", t.Acrescimo},
                 {"VALORJUROS", t.Juro},
                 {"VALORAMORTIZADO", t.ValorAmortizado},
                 {"VALORREAJUSTESEPARADO", v.ValorReajusteSeparado},
                 {"CODIGOMOEDA", CodigoOuNulo(v.CodigoMoeda)},
                 {"VALORCOTACAOMOEDA", v.CodigoMoeda >= 0 ? v.ValorCotacaoMoeda : Variant()},
                 {"CODIGONOTAPROMISSORIA", CodigoOuNulo(t.CodigoNotaPromissoria.value_or(0))}});
}

TnValores ColunasDaBaixa(const TnVenListaTitulos &lista, const TnTitulosFinanceiro &t)
{
    const TnValores comuns = Mais(ChaveABaixar(lista, t),
                                  {{"DATABAIXA", t.DataLcto},
                                   {"VALORBAIXA", t.Nominal},
                                   {"VALORJURO", t.Juro},
                                   {"VALORDESCONTO", t.Desconto},
                                   {"VALORMULTA", t.Multa}});
    switch (lista.TipoParcela) {
    case paSaldo:
        return Mais(comuns,
                    {{"VALORACRESCIMOCONTRATUAL", DadosDeVenda(t).AcrescContrat},
                     {"VALORVARIACAOMOEDA", DadosDeVenda(t).VariacaoMoeda},
                     {"ALIQRET", AliquotaRet(EscritorioDe(lista, t), VendaDe(lista, t), t.DataLcto)}});
    case paComissaoRec: return Mais(comuns, {{"VALORTARIFA", t.Tarifa}});
    case paComissaoPag: return Mais(comuns, {{"OBSERVBAIXA", t.Historico}});
    default: return comuns;
    }
}

}

const TnTitulosVendas &DadosDeVenda(const TnTitulosFinanceiro &titulo)
{
    // A title that is not of a sale reads as one with default values, so callers need no check for
    // null. It is shared and constant; whoever wants to write must cast for himself, as
    // GerarRecibo does.
    static const TnTitulosVendas nenhum;
    const auto *deVenda = dynamic_cast<const TnTitulosVendas *>(&titulo);
    return deVenda ? *deVenda : nenhum;
}

const TnTabelasVenda &TabelasDe(TnTipoParcela tipo) { return Especies[tipo].Tabelas; }

// Cancelling turns open and partly paid titles into cancelled ones and leaves the paid and
// renegotiated as they are. Undoing it touches only cancelled titles. It opens no transaction of
// its own, so the four updates hold together only if the caller has one open.
void AcompanharCancelamento(int64_t codigoEscrit, int64_t codigoVenda, bool cancelada)
{
    for (const TnEspecie &especie : Especies) {
        const TnTabelasVenda &t = especie.Tabelas;
        const QString baixas = QString("B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOVENDA = T.CODIGOVENDA and B.%1 = T.%1").arg(t.Codigo)
            + (t.PorPessoa ? " and B.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN" : "");
        // The former situation is not kept anywhere, so it is worked out again for each title:
        // partly paid if it has any settlement row, open if it has none.
        const QString situacao = cancelada ? QString::number(sdCancelado)
                                           : QString("case when exists (select 1 from %1 B where %2) then %3 else %4 end")
                                                 .arg(t.Baixas, baixas)
                                                 .arg(sdParcial)
                                                 .arg(sdAberto);
        ExecutarSQLDireto(QString("update %1 T set %2 = %3 where CODIGOESCRIT = ? and CODIGOVENDA = ? and %2 in (%4)")
                              .arg(t.Titulos, t.Situacao, situacao,
                                   cancelada ? QString("%1, %2").arg(sdAberto).arg(sdParcial) : QString::number(sdCancelado)),
                          {codigoEscrit, codigoVenda});
    }
}

// Moves bills and notes from one payer to another and answers how many were changed. Documents of
// paid or renegotiated titles keep the old payer. The table of the kind needs a CODIGOBOLETO
// column, which instalments and commissions to receive have.
int64_t AcompanharPagador(TnTipoParcela tipo, int64_t codigoEscrit, int64_t codigoVenda, int64_t antes, int64_t agora)
{
    const TnTabelasVenda &t = TabelasDe(tipo);
    int64_t documentos = 0;
    for (const char *documento : {"BOLETO", "NOTAPROMISSORIA"})
        if (tipo == paSaldo || documento != QString("NOTAPROMISSORIA")) // commissions have none
            documentos += ExecutarSQLDireto(
                QString("update %1 D set CODIGOPESSOAFIN = ? where CODIGOESCRIT = ? and CODIGOPESSOAFIN = ? and exists (select 1 from %2 T "
                        "where T.CODIGOESCRIT = D.CODIGOESCRIT and T.CODIGO%1 = D.CODIGO%1 and T.CODIGOVENDA = ? and T.%3 in (%4, %5, %6))")
                    .arg(documento, t.Titulos, t.Situacao)
                    .arg(sdAberto)
                    .arg(sdParcial)
                    .arg(sdCancelado), // due again if the sale is
                {agora, codigoEscrit, antes, codigoVenda});
    return documentos;
}

TnVenListaTitulos &TnVenListaTitulos::GetInstance() { return TnSingleton<TnVenListaTitulos>::GetInstance(); }

// ---- recording and deleting

void TnVenListaTitulos::SalvarTitulos()
{
    // Numerando encloses the transaction, so it sees the failure after the rows are undone. A
    // title whose save failed must read note code 0 again, or a second try would carry the code of
    // a note that does not exist.
    Numerando([this] {
        EmTransacao("Erro ao salvar as parcelas/boletos", *this, [this](TnFraProgresso &progresso) {
            // Notes and bills go before the instalments, whose rows store their codes.
            SalvarNotasPromissorias(progresso);
            SalvarBoletos(progresso);
            SalvarParcelas(progresso);
        });
    });
}

/// Notes are numbered within their sale.
void TnVenListaTitulos::SalvarNotasPromissorias(TnFraProgresso &progresso)
{
    progresso.ConfigurarProgressoTotal(0, int(ListaTitulos.size()), "Validar/Gerar Notas Promissórias...");
    // A note does not know its sale, so the highest number is found through the instalments. It is
    // read once and counted on in memory: the new notes have no instalment row until
    // SalvarParcelas, and asking again would give the same number twice. A sale without notes
    // starts at 1.
    int64_t numero =
        PegarValorCampo("NOTAPROMISSORIA NP join VENDAPARCELARECEBER RE on RE.CODIGOESCRIT = NP.CODIGOESCRIT "
                        "and RE.CODIGONOTAPROMISSORIA = NP.CODIGONOTAPROMISSORIA",
                        "max(NP.NUMERONOTAPROMISSORIA)", "RE.CODIGOESCRIT = :ESCRIT and RE.CODIGOVENDA = :VENDA", {CodigoEscrit, Cabecalho})
            .AsInteger();
    for (const auto &titulo : ListaTitulos) {
        progresso.IncProgressoTotal();
        if (!DadosDeVenda(*titulo).GerarNotaPromissoria)
            continue;
        TnTitulosFinanceiro nota;
        nota.CodigoEscrit = EscritorioDe(*this, *titulo);
        nota.CodigoPessoaFin = titulo->CodigoPessoaFin;
        // The note is over what the buyer is billed, for example 300 with an increase of 50 gives
        // 350.
        nota.Valor = DadosDeVenda(*titulo).ValorCobrado();
        nota.DataLcto = DataLcto;
        nota.DataVencto = titulo->DataVencto;
        nota.Parcela = int(++numero);
        titulo->CodigoNotaPromissoria = GerarPromissoria(nota);
    }
}

void TnVenListaTitulos::SalvarBoletos(TnFraProgresso &progresso)
{
    progresso.ConfigurarProgressoTotal(0, int(ListaTitulos.size()), "Validar/Gerar Boletos...");
    // Closes the configuration also when a bill fails and the exception leaves this method.
    const auto fim = qScopeGuard([this] { FinalizarConfiguracoesBoleto(); });
    // The configuration now open, 0 for none. Titles in a row with the same one share it, so it is
    // opened again only on a change.
    int64_t emUso = 0;
    for (const auto &titulo : ListaTitulos) {
        progresso.IncProgressoTotal();
        const int64_t configuracao = DadosDeVenda(*titulo).ConfigBoleto;
        if (configuracao == 0)
            continue;
        if (configuracao != emUso) {
            // The counter belongs to the configuration in use, so it is stored before ConfigBoleto
            // changes. With configurations 1, 2, 1 the third bill then goes on from the first: 42,
            // 91, 43.
            if (emUso != 0)
                AtualizarNossoNumero();
            ConfigBoleto = emUso = configuracao;
            IniciarConfiguracoesBoleto();
        }
        // The bill is made from a copy with the billed amount, so the title keeps its own Valor
        // for the instalment row.
        TnTitulosFinanceiro cobrado = *titulo;
        cobrado.Valor = DadosDeVenda(*titulo).ValorCobrado();
        titulo->Boleto = GerarBoletos(cobrado);
    }
    // The last configuration has no successor to trigger this in the loop.
    if (emUso != 0)
        AtualizarNossoNumero();
}

void TnVenListaTitulos::SalvarParcelas(TnFraProgresso &progresso)
{
    const TnEspecie &especie = Especies[TipoParcela];
    // Commissions to pay are not recorded from here; they also have no text in Salvando, which is
    // read further down.
    if (!especie.Cadastro)
        return;
    progresso.ConfigurarProgressoTotal(0, int(ListaTitulos.size()));
    TnGravador cadastro(especie.Cadastro, CodigoEscrit);
    for (const auto &titulo : ListaTitulos) {
        progresso.IncProgressoTotal(QString("%1%2 ...").arg(especie.Salvando).arg(titulo->Parcela));
        cadastro.Incluir(ColunasDoTitulo(*this, *titulo));
    }
}

void TnVenListaTitulos::ExcluirTitulos()
{
    EmTransacao("Erro ao excluir as parcelas", *this, [this](TnFraProgresso &progresso) {
        // Empties one table for all titles before the next table is begun. The number of rows is
        // not looked at, so a title already gone is no error.
        const auto passo = [&](const char *texto, const char *tabela, const auto &chaveDe) {
            progresso.IncProgressoTotal(texto);
            for (const auto &titulo : ListaTitulos)
                Excluir(tabela, chaveDe(*titulo));
        };
        const auto doTitulo = [this](const TnTitulosFinanceiro &t) { return ChaveAGravar(*this, t); };
        progresso.ConfigurarProgressoTotal(0, 4, "Montando lista de parcelas a excluir...");
        // Transfers hang on their instalment and go before it. The kind of the list is still
        // paSaldo, so the key has no person and the shares of all people go.
        if (TipoParcela == paSaldo)
            passo("Excluíndo repasses...", TabelasDe(paRepasse).Titulos, doTitulo);
        // The rows of the titles point at notes and bills, so they go before these.
        passo("Excluíndo parcelas...", TabelasDe(TipoParcela).Titulos, doTitulo);
        passo("Excluíndo promissórias...", "NOTAPROMISSORIA", [this](const TnTitulosFinanceiro &t) {
            return TnValores{{"CODIGOESCRIT", CodigoEscrit}, {"CODIGONOTAPROMISSORIA", CodigoOuNulo(t.CodigoNotaPromissoria.value_or(0))}};
        });
        passo("Excluíndo boletos...", "BOLETO", [this](const TnTitulosFinanceiro &t) {
            return TnValores{{"CODIGOESCRIT", CodigoEscrit}, {"CODIGOBOLETO", CodigoOuNulo(t.Boleto.value_or(0))}};
        });
    });
}

// ---- settling and taking back

void TnVenListaTitulos::BaixarTitulos()
{
    // Cleared outside the transaction, so that after the call it holds only what this run has to
    // tell about receipts.
    Mensagem.clear();
    EmTransacao("Erro ao baixar as parcelas", *this, [this](TnFraProgresso &progresso) {
        const TnEspecie &especie = Especies[TipoParcela];
        TnGravador baixas(especie.CadastroBaixa, CodigoEscrit);
        for (const auto &titulo : ListaTitulos) {
            progresso.IncProgressoTotal(Andamento(especie.Baixando, *this, *titulo));
            // First, because it also proves that the title exists. The new situation is the
            // caller's choice, not worked out from the amounts.
            GravarSituacao(*this, *titulo, titulo->SituacaoDoc, especie.Nome);
            // The code is given on storing and read back into the title: the receipt link needs it
            // now, and CancelarTitulos needs it later.
            titulo->CodigoTituloBaixa = baixas.Incluir(ColunasDaBaixa(*this, *titulo))["CODIGOBAIXA"].AsInteger();
            if (especie.CadastroRecibo)
                GerarRecibo(*titulo);
        }
    });
}

void TnVenListaTitulos::GerarRecibo(TnTitulosFinanceiro &titulo)
{
    const QString cadastro = Especies[TipoParcela].CadastroRecibo;
    const int64_t escritorio = EscritorioDe(*this, titulo);
    int64_t numero = 0;
    try {
        // A transaction within that of BaixarTitulos: if the link fails, the receipt just made
        // goes too, while the settlement stays. The failure becomes a line in Mensagem and the
        // loop goes on with the next title.
        TnTransacao transacao;
        numero = TnGravador(cadastro, escritorio).Incluir({{"CODIGOESCRIT", escritorio}})["NUMERORECIBO"].AsInteger();
        TnGravador(cadastro + "Baixa", escritorio)
            .Incluir(Mais(ChaveABaixar(*this, titulo), {{"CODIGOBAIXA", titulo.CodigoTituloBaixa}, {"NUMERORECIBO", numero}}));
        transacao.Commit();
    } catch (const std::exception &erro) {
        // The receipt may have had its number before the link failed, and that number no longer
        // exists.
        numero = 0;
        Add(Mensagem,
            QString("A parcela %1 da venda %2 foi baixada, mas ficou sem recibo: %3")
                .arg(titulo.Parcela)
                .arg(VendaDe(*this, titulo))
                .arg(MensagemDe(erro)),
            "\n");
    }
    if (auto *deVenda = dynamic_cast<TnTitulosVendas *>(&titulo))
        deVenda->NumeroRecibo = numero;
}

void TnVenListaTitulos::CancelarTitulos()
{
    EmTransacao("Erro ao cancelar as baixas das parcelas", *this, [this](TnFraProgresso &progresso) {
        const TnEspecie &especie = Especies[TipoParcela];
        for (const auto &titulo : ListaTitulos) {
            progresso.IncProgressoTotal(Andamento(especie.Cancelando, *this, *titulo));
            // Before anything is deleted, so a renegotiated title is told of as such.
            RecusarNegociado(*this, *titulo, especie.NomeAoCancelar);
            const bool havia =
                Excluir(especie.Tabelas.Baixas, Mais(ChaveABaixar(*this, *titulo), {{"CODIGOBAIXA", titulo->CodigoTituloBaixa}})) > 0;
            progresso.MostrarTexto(Andamento(especie.Atualizando, *this, *titulo));
            // The situation is written before a missing settlement is reported, so a title that is
            // gone itself gets its own message first. For commissions to pay the missing
            // settlement is told directly. Either way the exception undoes the whole list.
            if (havia || TipoParcela != paComissaoPag)
                GravarSituacao(*this, *titulo, SituacaoPelasBaixas(*this, *titulo), especie.NomeAoCancelar);
            if (!havia)
                throw Exception(QString("Baixa %1 Referente a Parcela %2 e Venda %3 não localizada no banco de dados.")
                                    .arg(titulo->CodigoTituloBaixa)
                                    .arg(titulo->Parcela)
                                    .arg(VendaDe(*this, *titulo)));
        }
    });
}

}
