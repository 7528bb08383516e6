/*
 * Builds the yearly rent and sales records of one office, as a declaration or, with EhInforme, as
 * an informe. Rodar reads the declarant first, since the sales copy its registration and the
 * contracts its event setup. Sales rows go straight into their lists. Receipts are put together in
 * Recibos from contracts, properties, lines and titles, then TReciboDimob splits their amounts
 * among the owners, and the shares add up by month in one sheet for each contract and owner. The
 * map fichas holds positions in ListaRendimentos, so the two must be emptied together. Recibos
 * lasts for one run.
 */
#include "nDimob.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilInscr.h"
#include "nVenTipos.h"
#include <QScopeGuard>
#include <map>
#include <span>
#include <unordered_map>
#include <unordered_set>

using namespace nLocEntidadeRecibo;
using namespace zIriTipos;

namespace nDimob {

namespace {

// LerEndereco reads these columns by name, so a query that uses them must have VENDERECO as E and
// MUNICIPIO as M. It must stay above ColunasImovel, which is initialised from it.
const QString ColunasEndereco = "E.DSTIPOLOGRADORO, E.NOMELOGRADORO, E.NOMEBAIRRO, E.NOMEMUNICIPIO, E.COMPLEMENTO, E.CEP, "
                                "M.SIGLAESTADO UF, M.CODIGOFEDERAL";
// The property's own complement is renamed to COMPLEMENTO2 because the address already brings a
// COMPLEMENTO, and LerEndereco reads both.
const QString ColunasImovel = "I.NRENDERECO, I.COMPLEMENTO COMPLEMENTO2, TP.TIPOIMOVEL, " + ColunasEndereco;
// Left joins keep a property that has no type or address. The blanks at both ends matter, since
// callers append their text directly.
const QString JuncoesImovel = " left join TPIMOVEL TP on TP.CODIGOTPIMOVEL = I.CODIGOTPIMOVEL "
                              "left join VENDERECO E on E.CODIGOENDERECO = I.CODIGOENDERECO "
                              "left join MUNICIPIO M on M.CODIGOMUNICIPIO = E.CODIGOMUNICIPIO ";

QString Digitos(const TField &inscricao) { return LimparStrToInteger(inscricao.AsString()); }
// Code 4 gives "R" and any other code "U".
QString TipoImovel(const TnClientDataSet &linha) { return linha["TIPOIMOVEL"].AsInteger() == 4 ? "R" : "U"; }

/// The parts that the declaration wants without signs differ between rentals and the rest.
TEndereco LerEndereco(const TnClientDataSet &linha, bool deLocacao = false)
{
    QString texto;
    // Appends one column to the text. With ajustar the value goes through AjustarTexto, otherwise
    // it is merely trimmed.
    const auto parte = [&](const char *coluna, bool ajustar, const char *antes = "") {
        const QString valor = linha[coluna].AsString();
        Add(texto, TemDados(antes, ajustar ? TnDimob::AjustarTexto(valor) : Trim(valor)), " ");
    };
    // Street type and number are adjusted for rentals and just trimmed elsewhere, while the
    // neighbourhood below works the other way round. Street name and both complements are adjusted
    // in either case. For rentals PegarFichaLocacaoCorreta later adjusts the whole text once more.
    parte("DSTIPOLOGRADORO", deLocacao);
    parte("NOMELOGRADORO", true);
    parte("NRENDERECO", deLocacao);
    parte("COMPLEMENTO", true);
    parte("COMPLEMENTO2", true);
    parte("NOMEBAIRRO", !deLocacao, "B. ");
    return {texto, linha["UF"].AsString(), linha["CEP"].AsString(), linha["NOMEMUNICIPIO"].AsString(), linha["CODIGOFEDERAL"].AsInteger()};
}

/// One row for each property and buyer of the year's sales.
std::unique_ptr<TnClientDataSet> LerVendas(const TnDimob &dimob, nVenTipos::TnTipoOperacaoImobiliario operacao, const QString &colunas,
                                           const QString &juncoes, const QString &ordem)
{
    // The joins multiply: a sale of 2 properties to 3 buyers gives 6 rows, and joins passed in
    // juncoes can multiply them again, so callers must scale amounts of the whole sale down to the
    // row. The test VALORTOTALVENDA > 0 also protects their division by that total. Neither
    // colunas nor ordem may be empty, as both follow a comma. The values fill :DE, :ATE, :ESCRIT
    // and :OPERACAO in this order, and colunas may use :DE and :ATE too.
    return ExecutarSQL("select V.CODIGOVENDA, V.DATAVENDA, V.NUMEROCONTRATO, V.VALORTOTALVENDA, V.VALORTOTALCOMISSAO, VI.VALORVENDA, "
                       "VC.CODIGOPESSOAFIN COMPRADOR, VC.PARTICIPACAO PARTECOMPRADOR, C.NOME NOMECOMPRADOR, C.INSCFEDERAL INSCCOMPRADOR, "
                           + ColunasImovel + ", " + colunas + R"(
        from VENDA V
            join VENDAIMOVEL VI on VI.CODIGOESCRIT = V.CODIGOESCRIT and VI.CODIGOVENDA = V.CODIGOVENDA
            join IMOVEL I on I.CODIGOESCRIT = VI.CODIGOESCRIT and I.CODIGOIMOVEL = VI.CODIGOIMOVEL
            left join VENDACOMPRADOR VC on VC.CODIGOESCRIT = V.CODIGOESCRIT and VC.CODIGOVENDA = V.CODIGOVENDA
            left join PESSOAFINANCEIRO C on C.CODIGOPESSOAFIN = VC.CODIGOPESSOAFIN)"
                           + JuncoesImovel + juncoes + R"(
        where V.DATAVENDA between :DE and :ATE and V.CODIGOESCRIT = :ESCRIT and V.VALORTOTALVENDA > 0 and V.DATACANCELAMENTO is null
            and V.TIPOVENDA = 0 and V.TIPOOPERACAOIMOBILIARIO = :OPERACAO
        order by V.CODIGOVENDA, VI.CODIGOIMOVEL, )"
                           + ordem,
                       {EncodeDate(dimob.AnoCalendario, 1, 1), EncodeDate(dimob.AnoCalendario, 12, 31), dimob.CodigoEscrit, operacao});
}

QString NumeroContrato(const TnClientDataSet &venda)
{
    const QString numero = venda["NUMEROCONTRATO"].AsString();
    // A blank contract number is replaced by the code of the sale, while one that is not blank is
    // returned untrimmed.
    return Trim(numero).isEmpty() ? venda["CODIGOVENDA"].AsString() : numero;
}

// Null for a missing title or one without payments. The pointer leads into the title, so it is
// valid only as long as the title and its list stay unchanged.
const TTituloBaixa *PrimeiraBaixa(const TTitulo *titulo)
{
    return titulo && !titulo->TituloBaixas.empty() ? &titulo->TituloBaixas.front() : nullptr;
}
const TTituloBaixa *BaixaDoInquilino(const TRecibo &recibo)
{
    return PrimeiraBaixa(recibo.TituloInquilino ? &*recibo.TituloInquilino : nullptr);
}
// AtribuirTitulos fills Titulos by year of payment and takes a side only if its first payment was
// in the year of the run. So the front title, if there is one, was paid in that year.
const TTituloBaixa *BaixaDoRepasse(const TRecibo &recibo)
{
    return PrimeiraBaixa(recibo.Titulos.empty() ? nullptr : &recibo.Titulos.front());
}
// What a payment added to the amount less what it took off: Taxas() of 30 and a discount of 10
// give 20. Without a payment there are no charges.
double Encargos(const TTituloBaixa *baixa) { return baixa ? baixa->Taxas() - baixa->Desconto : 0; }
// A payment without a date belongs to no year.
bool NoAno(const TTituloBaixa *baixa, int ano) { return baixa && baixa->DataPagamento && YearOf(baixa->DataPagamento) == ano; }

/// A title of a receipt with its first payment, if it has any: that with the lowest code of the earliest year.
struct TTituloLido {
    int64_t CodigoRecibo = 0, CodigoTitulo = 0, CODIGOPESSOAFIN = 0, TipoPessoa = 0;
    bool Aberto = false;
    // Stays 0 without a dated payment, which sorts such titles first within their receipt and lets
    // searches skip them.
    int Ano = 0; ///< of the payment
    // Points into the map of payments in CarregarTitulos and must not outlive it. CriarTitulo
    // copies the payment for that reason.
    const TTituloBaixa *Baixa = nullptr;

    bool DoInquilino() const { return TipoPessoa == gpInquilino; }
    // The receipt comes first so that its titles lie together for equal_range, then the year, so
    // that the first dated title of a side is its earliest.
    auto Ordem() const { return std::tie(CodigoRecibo, Ano, CodigoTitulo); }
};

TTitulo CriarTitulo(const TTituloLido &lido, const TRecibo &recibo)
{
    // Needs lido.Baixa to be set, which both callers make sure of. The title keeps the address of
    // the receipt, which holds because Recibos stores shared pointers and the receipts themselves
    // don't move.
    TTitulo titulo{.CodigoEscrit = recibo.Referencia.CodigoEscrit,
                   .CODIGOPESSOAFIN = lido.CODIGOPESSOAFIN,
                   .CodigoTitulo = lido.CodigoTitulo,
                   .Recibo = &recibo,
                   .TituloBaixas = {*lido.Baixa}};
    // The value is the balance of the person's lines in the whole receipt: 1000 of credit and 100
    // of debit give 900.
    for (const TReciboEvento &evento : recibo.Eventos)
        if (evento.CODIGOPESSOAFIN == titulo.CODIGOPESSOAFIN)
            titulo.Valor += evento.Operacao == opDebito ? -evento.ValorLancado : evento.ValorLancado;
    return titulo;
}

/// A receipt counts whole, so each of its sides belongs to one year: that in which the tenant first paid, and that in which an owner
/// was first paid. Owners who were paid later bring the charges of their titles along. The titles come in their order.
void AtribuirTitulos(TRecibo &recibo, std::span<const TTituloLido> titulos, int ano, bool inquilinoDeOutroAno)
{
    // Tells whether the first dated payment of a side was in ano. It dereferences the search
    // result unchecked, so it may be called only when that side has a dated title. Both uses below
    // test a year before they call it, and the order of those tests must stay.
    const auto ladoDoAno = [&](int64_t tipo) {
        return ano == std::ranges::find_if(titulos, [&](const TTituloLido &t) { return t.TipoPessoa == tipo && t.Ano != 0; })->Ano;
    };
    const TTituloLido *doInquilino = nullptr;
    for (const TTituloLido &titulo : titulos) {
        // One open title of the tenant is enough to mark the receipt as partly paid, whatever the
        // others say. AcharRecibosEmParte relies on this mark.
        if (titulo.DoInquilino() && titulo.Aberto)
            recibo.Situacao = stParcial;
        // The first title with a payment is kept until one of the wanted year turns up, and later
        // ones of that year replace it. With payments in 2022, 2023 and 2023, a run for 2023 ends
        // with the third title and a run for 2024 with the first.
        if (titulo.DoInquilino() && titulo.Baixa && (titulo.Ano == ano || !doInquilino))
            doInquilino = &titulo;
        // If one owner was paid in 2023 and another in 2024, the run for 2023 takes both titles
        // and the run for 2024 takes neither, so the receipt isn't counted twice.
        if (!titulo.DoInquilino() && titulo.Ano >= ano && ladoDoAno(titulo.TipoPessoa))
            recibo.Titulos.push_back(CriarTitulo(titulo, recibo));
    }
    // Without inquilinoDeOutroAno the tenant's title is taken only if the tenant's first payment
    // was in ano. With it, a title paid in another year will do, and the receipt still learns who
    // paid.
    if (doInquilino && (inquilinoDeOutroAno || (doInquilino->Ano == ano && ladoDoAno(gpInquilino))))
        recibo.TituloInquilino = CriarTitulo(*doInquilino, recibo);
}

// Shares need owners and a contract needs a tenant, so receipts that lack either are dropped. The
// owners are known only after CarregarEventos has run.
bool TemPartes(const TRecibo &recibo) { return !recibo.Referencia.Imovel->Proprietarios.empty() && recibo.PegarCodigoInquilino() != 0; }

/// What counts for a column of the declaration, of one person or in all. What the tenant pays and the owners get is one amount: of an
/// event that both have, the side with more of it counts, since some of its entries may be for that side alone.
double Somar(const TRecibo &recibo, int TEvento::*fator, std::optional<int64_t> pessoa = {})
{
    // For each event, the sum of the tenant's lines and that of everybody else's.
    std::map<int64_t, std::pair<double, double>> porEvento;
    double daPessoa = 0;
    for (const TReciboEvento &linha : recibo.Eventos) {
        // The factor says how the event enters the column: 0 leaves it out, and a negative one
        // subtracts.
        const double valor = linha.Evento.*fator * linha.ValorLancado;
        auto &[inquilino, proprietarios] = porEvento[linha.Evento.CodigoEvento];
        (linha.TipoPessoa == gpInquilino ? inquilino : proprietarios) += valor;
        // An empty pessoa equals no code, so daPessoa then stays 0.
        daPessoa += linha.CODIGOPESSOAFIN == pessoa ? valor : 0;
    }
    // For one person the plain sum of that person's lines counts, without comparing sides.
    if (pessoa)
        return daPessoa;
    double soma = 0;
    // A rent of 1000 charged to the tenant and credited to two owners as 600 and 400 counts once,
    // as 1000. If the owners' lines came to 1050, that would count. Sizes are compared without
    // their sign, so that negative sums work too, and a tie goes to the tenant's side.
    for (const auto &[evento, lados] : porEvento)
        soma += std::abs(lados.second) > std::abs(lados.first) ? lados.second : lados.first;
    return soma;
}

/// What rounding adds the first owner gives back; what it loses the last one gets.
void Arredondar(std::vector<TRendimento> &rendimentos, double TRendimento::*valor)
{
    // Rounded less exact amounts, summed over the owners: above zero means that rounding added
    // something.
    double sobra = 0;
    for (TRendimento &r : rendimentos) {
        // Must come before the next line, which overwrites the exact value.
        sobra += RoundValor(r.*valor) - r.*valor;
        r.*valor = RoundValor(r.*valor);
    }
    // front() and back() are undefined on an empty list.
    if (rendimentos.empty())
        return;
    // Rounded to cents, 100 split among three gives 33.33 each and a sobra of -0.01, so the last
    // owner ends with 33.34. Splitting 10.01 in two halves gives 5.01 each and a sobra of 0.01, so
    // the first goes back to 5.00.
    double &acerto = (sobra > 0 ? rendimentos.front() : rendimentos.back()).*valor;
    // Six decimals remove the noise of binary fractions and still keep the sum equal to the exact
    // total.
    acerto = RoundValor(acerto - sobra, 6);
}

void Acumular(TRendimento &mes, const TRendimento &parte)
{
    // Overwriting the owner is harmless, because a sheet belongs to one owner. The sums are
    // rounded to six decimals at each step so that floating point errors don't build up over many
    // receipts.
    mes.CodigoProprietario = parte.CodigoProprietario;
    for (double TRendimento::*valor : {&TRendimento::RendBruto, &TRendimento::ValorComisao, &TRendimento::ImpostoRetido})
        mes.*valor = RoundValor(mes.*valor + parte.*valor, 6);
}

}

// ---- one receipt

void TReciboDimob::CalcularRendimentos()
{
    // Starts afresh, so it can be called again. The withheld tax is left out of the rounding below
    // because GetValorRendIRRF already rounds it and takes it from the owner's own lines instead
    // of splitting a total.
    Rendimentos.clear();
    for (const int64_t dono : Recibo.PegarCodigosProprietarios())
        Rendimentos.push_back({dono, {}, GetValorRendimentoAluguel(dono), GetValorRendComissao(dono), GetValorRendIRRF(dono)});
    // The list must hold all owners of the receipt at this point, since the difference is settled
    // between the first and the last.
    Arredondar(Rendimentos, &TRendimento::RendBruto);
    Arredondar(Rendimentos, &TRendimento::ValorComisao);
}

// Null if the person has no share in the receipt. CalcularRendimentos must have run before, and
// running it again invalidates the pointer.
const TRendimento *TReciboDimob::PegarRendimentos(int64_t proprietario) const
{
    const auto achado = std::ranges::find(Rendimentos, proprietario, &TRendimento::CodigoProprietario);
    return achado == Rendimentos.end() ? nullptr : &*achado;
}

// The date of the first payment to an owner, or an empty date while no title of that side was
// taken.
TDateTime TReciboDimob::GetDataDeclaracao() const
{
    const TTituloBaixa *baixa = BaixaDoRepasse(Recibo);
    return baixa ? baixa->DataPagamento : TDateTime();
}

// The share is used as a fraction. Of a rent of 1000, an owner with 0.5 and charges of 20 on his
// own title gets 520. The charges aren't shared, as they come from the payment of that owner's
// title.
double TReciboDimob::GetValorRendimentoAluguel(int64_t proprietario) const
{
    return GetTotalEventosAluguel() * Recibo.PegarPercentualProprietario(proprietario)
        + Encargos(PrimeiraBaixa(Recibo.PegarTituloProprietario(proprietario)));
}

// Unlike the rent, the commission takes no charges from the payments.
double TReciboDimob::GetValorRendComissao(int64_t proprietario) const
{
    return GetTotalEventosComissao() * Recibo.PegarPercentualProprietario(proprietario);
}

// Sums the lines of this owner, so the tax follows the person on whom it was entered and not the
// share.
double TReciboDimob::GetValorRendIRRF(int64_t proprietario) const { return RoundValor(Somar(Recibo, &TEvento::DimobIRRF, proprietario)); }
double TReciboDimob::GetTotalEventosAluguel() const { return Somar(Recibo, &TEvento::DimobAluguel); }
double TReciboDimob::GetTotalEventosComissao() const { return Somar(Recibo, &TEvento::DimobComissao); }
double TReciboDimob::GetTotalEventosIRRF() const { return Somar(Recibo, &TEvento::DimobIRRF); }
double TReciboDimob::GetValorBonificacaoEvento() const { return Recibo.PegarValorEventoBonificacao(); }

// Leaves out the bonus and the charges: (1000 - 100) * 0.5 gives 450.
double TReciboDimob::GetValorRendimentoAluguelInforme(int64_t proprietario) const
{
    return (GetTotalEventosAluguel() - GetValorBonificacaoEvento()) * Recibo.PegarPercentualProprietario(proprietario);
}

// Here the charges go into the commission: the tenant's are shared out, the owner's own are taken
// off. A commission of 100, tenant charges of 20, a share of 0.5 and owner charges of 5 give 120 *
// 0.5 - 5 = 55.
double TReciboDimob::GetValorRendComissaoInforme(int64_t proprietario) const
{
    return (GetTotalEventosComissao() + Encargos(BaixaDoInquilino(Recibo))) * Recibo.PegarPercentualProprietario(proprietario)
        - Encargos(PrimeiraBaixa(Recibo.PegarTituloProprietario(proprietario)));
}

// ---- a run

bool TnDimob::Rodar(bool informe)
{
    // Set before anything is loaded, since CarregarDados and the choice of sheets below depend on
    // it.
    EhInforme = informe;
    // The results of an earlier run go first, so the same object can run again. A stale entry in
    // fichas would point at a wrong or missing sheet.
    ListaRendimentos.Clear();
    ListaVendaInterm.Clear();
    ListaVendaIncorp.Clear();
    fichas.clear();
    // Releases the receipts on each way out, also when a validation throws. RecibosEmParte holds
    // codes as text and therefore survives.
    const auto fim = qScopeGuard([this] { Recibos.clear(); });
    CarregarDados();
    AcharRecibosEmParte();
    EhInforme ? GerarInforme() : Gerar();
    // False means that the year has nothing to declare, which isn't an error. Errors in the setup
    // are thrown.
    return !ListaRendimentos.empty() || !ListaVendaInterm.empty() || !ListaVendaIncorp.empty();
}

void TnDimob::CarregarDados()
{
    // Has to come first: the sales use DadosIniciais, and LerContratos hands eventos to the
    // contracts. It also throws before any of the long queries run.
    CarregarDeclarante();
    if (GerarLocacao)
        EhInforme ? CarregarRecibosInforme() : CarregarRecibos();
    if (GerarVendaIntermediacao)
        CarregarVendasInterm();
    if (GerarVendaIncorporacao)
        CarregarVendasIncorp();
}

// Progress is optional, so loading code can call this and Avancar without a test of its own.
void TnDimob::Comecar(int passos, const QString &texto) const
{
    if (Progresso)
        Progresso->ConfigurarProgressoTotal(0, passos, texto);
}

void TnDimob::Avancar() const
{
    if (Progresso)
        Progresso->IncProgressoTotal();
}

QString TnDimob::AjustarTexto(const QString &texto) { return LimparString(LimparStrToAlphaNumeric(LimparString(texto), {}, " ")); }

std::map<int64_t, TPessoa> TnDimob::DadosInquilinos(const std::vector<int64_t> &codigos)
{
    std::map<int64_t, TPessoa> pessoas;
    // A person with several addresses comes in several rows, the default address first and then by
    // SEQ.
    const auto linhas = ExecutarSQL(R"(
        select P.CODIGOPESSOAFIN, P.NOME, P.TIPOINSCFEDERAL, P.INSCFEDERAL, PE.SEQ, PE.NRENDERECO, PE.COMPLEMENTO, E.ENDERECO1, E.ENDERECO2
        from PESSOAFINANCEIRO P
            left join PESSOAENDERECO PE on PE.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN
            left join VENDERECO E on E.CODIGOENDERECO = PE.CODIGOENDERECO
        where )" + FaixasDeCodigos("P.CODIGOPESSOAFIN", codigos)
                                    + " order by P.CODIGOPESSOAFIN, PE.PADRAO desc, PE.SEQ");
    for (const TnClientDataSet &l = *linhas; !l.Eof(); linhas->Next()) {
        const auto texto = [&](const char *coluna) { return l[coluna].AsString(); };
        const auto [lugar, nova] = pessoas.try_emplace(l["CODIGOPESSOAFIN"].AsInteger());
        // Later rows are further addresses of the same person, and the first one wins. The loop
        // header still moves on to the next row.
        if (!nova)
            continue;
        // With registration type 4 the person gets the text NDP instead of the number on file.
        lugar->second = {lugar->first, texto("NOME"), l["TIPOINSCFEDERAL"].AsInteger() == 4 ? "NDP" : texto("INSCFEDERAL")};
        // A null SEQ means that the left join found no address. The text then stays empty, since
        // the pattern would otherwise leave a lone comma and "nº". The four values go into one
        // call of arg, so a percent sign followed by a digit in an address isn't taken for a
        // placeholder.
        if (!l["SEQ"].IsNull())
            lugar->second.Endereco.EnderecoCompleto =
                QString("%1, nº %2 %3 %4").arg(texto("ENDERECO1"), texto("NRENDERECO"), texto("COMPLEMENTO"), texto("ENDERECO2"));
    }
    return pessoas;
}

TPessoa TnDimob::DadosInquilino(int64_t codigoPessoa)
{
    // Indexing the map adds an empty person if the query found none, so an unknown code gives no
    // error. The next line makes sure that the code is there in that case too.
    TPessoa pessoa = DadosInquilinos({codigoPessoa})[codigoPessoa];
    pessoa.Codigo = codigoPessoa;
    return pessoa;
}

// Anything but 0 makes the informe go by the payment to the owners instead of that of the tenant.
int64_t TnDimob::BuscaCFGInforme(int64_t codigoEscrit)
{
    return PegarValorCampo("EMPRESACONFIGURACAO", "CFGINFRENDIMENTOS", "CODIGOESCRIT = :ESCRIT", {codigoEscrit}).AsInteger();
}

void TnDimob::CarregarDeclarante()
{
    // The office may have several addresses and thus several rows. Just the first is read, which
    // the order makes the default address. PE.COMPLEMENTO is renamed because LerEndereco expects
    // the second complement under that name.
    const auto escritorio = ExecutarSQL(
        "select P.NOME, P.INSCFEDERAL, PE.NRENDERECO, PE.COMPLEMENTO COMPLEMENTO2, R.TIPOINSCFEDERAL TIPORESP, R.INSCFEDERAL INSCRESP, "
        "C.CODIGOESCRIT CONFIGURADO, C.CODIGOEVENTOPROP, C.CODIGOEVENTOINQUI, C.CODIGOEVENTOBONIF, C.CODIGOEVENTOADMIN, C.CODIGOEVENTOIRRF, "
            + ColunasEndereco + R"(
        from ESCRITORIO O
            join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = O.CODIGOESCRIT
            left join PESSOAENDERECO PE on PE.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN
            left join VENDERECO E on E.CODIGOENDERECO = PE.CODIGOENDERECO
            left join MUNICIPIO M on M.CODIGOMUNICIPIO = E.CODIGOMUNICIPIO
            left join EMPRESACONFIGURACAO C on C.CODIGOESCRIT = O.CODIGOESCRIT
            left join PESSOAFINANCEIRO R on R.CODIGOPESSOAFIN = O.CODIGORESPPESSOAJURRFB
        where O.CODIGOESCRIT = :ESCRIT order by PE.PADRAO desc, PE.SEQ)",
        {CodigoEscrit});
    const TnClientDataSet &e = *escritorio;
    // An office that only sells has no rents to tell apart by their events.
    if (GerarLocacao && e["CONFIGURADO"].IsNull() && PegarTemRegistro("RECIBO", "CODIGOESCRIT = :ESCRIT", {CodigoEscrit}))
        throw EValidacaoDadosDimob(
            R"(Antes de prosseguir, você deve configurar os eventos padrões no menu Configurações \ Gerais da Empresa)");
    // This test comes before that of the type, so that an office without a responsible person gets
    // the message that fits.
    if (Trim(e["INSCRESP"].AsString()).isEmpty())
        throw EValidacaoDadosDimob("Contribuinte não possui responsável junto à RFB. Informe-o em Cadastros > Empresas.");
    if (e["TIPORESP"].AsInteger() != 1)
        throw EValidacaoDadosDimob("Responsável junto à RFB, associado ao contribuinte, não é pessoa física.");

    // Set only after the checks have passed, so a failed run doesn't replace the data of the
    // declarant.
    DadosIniciais = {
        {CodigoEscrit, AjustarTexto(e["NOME"].AsString()), LimparStrToInteger(e["INSCFEDERAL"].AsString(), "0"), LerEndereco(e)},
        {.InscFederal = RetornarCnpjLimpo(e["INSCRESP"].AsString())}};
    // These events carry just their codes. The factors for the declaration are read from EVENTO in
    // CarregarEventos.
    const auto evento = [&](const char *coluna) { return TEvento{.CodigoEvento = e[coluna].AsInteger()}; };
    // One shared object for all contracts of the run. The values are positional: owner, tenant,
    // bonus, administration and withheld tax must keep this order.
    eventos = std::make_shared<nLocObjValorImovel::TEmpresaConfiguracao>(
        nLocObjValorImovel::TEmpresaConfiguracao{evento("CODIGOEVENTOPROP"), evento("CODIGOEVENTOINQUI"), evento("CODIGOEVENTOBONIF"),
                                                 evento("CODIGOEVENTOADMIN"), evento("CODIGOEVENTOIRRF")});
}

// ---- sales

void TnDimob::CarregarVendasInterm()
{
    // The sellers are joined as well, so there is a row for each property, seller and buyer.
    const auto vendas =
        LerVendas(*this, nVenTipos::oiIntermediacao, "VV.CODIGOPESSOAFIN VENDEDOR, VV.PARTICIPACAO PARTEVENDEDOR, D.NOME, D.INSCFEDERAL",
                  "left join VENDAVENDEDOR VV on VV.CODIGOESCRIT = V.CODIGOESCRIT and VV.CODIGOVENDA = V.CODIGOVENDA "
                  "left join PESSOAFINANCEIRO D on D.CODIGOPESSOAFIN = VV.CODIGOPESSOAFIN",
                  "VV.CODIGOPESSOAFIN, VC.CODIGOPESSOAFIN");
    Comecar(vendas->RecordCount(), "Carregando dados das vendas de intermediação...");
    for (const TnClientDataSet &v = *vendas; !v.Eof(); vendas->Next(), Avancar()) {
        // A property of 200000 with a buyer's part of 50 and a seller's part of 50 gives this row
        // 50000. The parts are percentages here, unlike the fractions used for rents.
        const double valor = v["VALORVENDA"].AsFloat() * v["PARTECOMPRADOR"].AsFloat() / 100 * v["PARTEVENDEDOR"].AsFloat() / 100;
        // The sequence number is taken from the size before the record is added and so starts at
        // 1. The commission of the whole sale is scaled to the row: 20000 on a sale of 400000
        // gives 2500 for a row of 50000.
        ListaVendaInterm.Add({.InscFederalDecl = DadosIniciais.Locadora.InscFederal,
                              .SequencialVenda = std::ssize(ListaVendaInterm) + 1,
                              .CodigoVenda = v["CODIGOVENDA"].AsInteger(),
                              .DataVenda = v["DATAVENDA"].AsDateTime(),
                              .NumeroContrato = NumeroContrato(v),
                              .CodVendedor = v["VENDEDOR"].AsInteger(),
                              .NomeVendedor = v["NOME"].AsString(),
                              .CPFCNPJVendedor = Digitos(v["INSCFEDERAL"]),
                              .CodComprador = v["COMPRADOR"].AsInteger(),
                              .NomeComprador = v["NOMECOMPRADOR"].AsString(),
                              .CPFCNPJComprador = Digitos(v["INSCCOMPRADOR"]),
                              .ValorVenda = valor,
                              .ValorComissao = v["VALORTOTALCOMISSAO"].AsFloat() * valor / v["VALORTOTALVENDA"].AsFloat(),
                              .TipoImovel = TipoImovel(v),
                              .Endereco = LerEndereco(v)});
    }
}

void TnDimob::CarregarVendasIncorp()
{
    // RECEBIDO is what the whole sale brought in during the year, with interest, fines and
    // adjustments and less discounts. Each column has its own coalesce, because a single null
    // would otherwise drop the whole payment from the sum.
    const auto vendas = LerVendas(*this, nVenTipos::oiIncorporacao, R"(
        (select sum(coalesce(B.VALORBAIXA, 0) + coalesce(B.VALORJURO, 0) + coalesce(B.VALORMULTA, 0)
                    + coalesce(B.VALORACRESCIMOCONTRATUAL, 0) + coalesce(B.VALORVARIACAOMOEDA, 0) - coalesce(B.VALORDESCONTO, 0))
         from VENDAPARCELARECEBERBAIXA B
         where B.CODIGOESCRIT = V.CODIGOESCRIT and B.CODIGOVENDA = V.CODIGOVENDA and B.DATABAIXA between :DE and :ATE) RECEBIDO)",
                                  {}, "VC.CODIGOPESSOAFIN");
    Comecar(vendas->RecordCount(), "Carregando dados das vendas de incorporação...");
    for (const TnClientDataSet &v = *vendas; !v.Eof(); vendas->Next(), Avancar()) {
        const double valor = v["VALORVENDA"].AsFloat() * v["PARTECOMPRADOR"].AsFloat() / 100;
        // Each row repeats the receipts of the whole sale, so they are scaled by the row's part.
        // With 90000 received on a sale of 300000, a row of 100000 gets 30000. Without this, a
        // sale with several rows would count its money several times.
        ListaVendaIncorp.Add({.ValorRecebido = v["RECEBIDO"].AsFloat() * valor / v["VALORTOTALVENDA"].AsFloat(),
                              .ValorVenda = valor,
                              .DataVenda = v["DATAVENDA"].AsDateTime(),
                              .CodigoVenda = v["CODIGOVENDA"].AsInteger(),
                              .SequencialVenda = std::ssize(ListaVendaIncorp) + 1,
                              .NumeroContrato = NumeroContrato(v),
                              .TipoImovel = TipoImovel(v),
                              .NomeComprador = v["NOMECOMPRADOR"].AsString(),
                              .InscFedComprador = Digitos(v["INSCCOMPRADOR"]),
                              .InscFedEmpresa = DadosIniciais.Locadora.InscFederal,
                              .Endereco = LerEndereco(v)});
    }
}

// ---- the receipts of the year

/// Receipts, contracts, properties, lines and payments are read once each and joined here by their codes.
void TnDimob::LerRecibos(bool inquilinoDeOutroAno)
{
    // The order of the steps matters. The lines need the receipts, the test for owners needs the
    // lines, and the titles take their values from the lines.
    CriarRecibos(PegarRecibosPagos());
    // Plain pointers are enough, because Recibos isn't changed until CarregarEventos is done with
    // them.
    std::vector<TRecibo *> todos;
    for (const auto &recibo : Recibos)
        todos.push_back(recibo.get());
    CarregarEventos(todos);
    // Done before the titles are read, so that their queries cover only the receipts that remain.
    std::erase_if(Recibos, [](const auto &recibo) { return !TemPartes(*recibo); });
    CarregarTitulos(inquilinoDeOutroAno);
}

/// The codes of those for which anybody paid or was paid in the year, in their order.
std::vector<int64_t> TnDimob::PegarRecibosPagos() const
{
    // Without a chosen owner the search starts from the payments. With one it starts from the
    // lines, which name the owners.
    QString de = R"(
            TITULOSBAIXA B
            left join RECIBOTITULOS RT on RT.CODIGOESCRIT = B.CODIGOESCRIT and RT.CODIGOTITULO = B.CODIGOTITULO)";
    // In the order in which the statement uses them: office, start, end and, if asked for, the
    // owner.
    VariantList valores{CodigoEscrit, EncodeDate(AnoCalendario, 1, 1), EncodeDate(AnoCalendario, 12, 31)};
    QString filtro;
    // The filter picks receipts in which the owner has a line, and they are then loaded with all
    // their owners. Shares and rounding need everybody, so ParaCadaRendimento leaves the others
    // out later.
    if (!Trim(CodigoProprietario).isEmpty()) {
        de = R"(
            RECIBOEVENTO L
            left join RECIBOTITULOS RT on RT.CODIGOESCRIT = L.CODIGOESCRIT and RT.CODIGORECIBO = L.CODIGORECIBO
            left join TITULOSBAIXA B on B.CODIGOESCRIT = RT.CODIGOESCRIT and B.CODIGOTITULO = RT.CODIGOTITULO)";
        filtro = " and L.CODIGOESCRIT = :ESCRIT and L.TIPOPESSOA = 1 and L.CODIGOPESSOAFIN = :DONO";
        valores.push_back(Variant(Trim(CodigoProprietario)).AsInteger());
    }
    std::vector<int64_t> codigos;
    // A receipt with several titles or payments would appear repeatedly without distinct.
    // CriarRecibos searches the result with binary_search, so the ascending order is required.
    ParaCadaLinha("select distinct RT.CODIGORECIBO from " + de
                      + " where B.CODIGOESCRIT = :ESCRIT and B.DTPAGAMENTO between :DE and :ATE and RT.CODIGORECIBO is not null" + filtro
                      + " order by 1",
                  valores, [&](TnSQLPreparado &l) { codigos.push_back(l.Valor().AsInteger()); });
    return codigos;
}

/// With their contracts and properties.
void TnDimob::CriarRecibos(const std::vector<int64_t> &codigos)
{
    // Rows are first gathered here, so that contracts and properties can be read in one query each
    // instead of one for each receipt.
    struct TReciboLido {
        int64_t Codigo, CodigoContrato, CodigoImovel;
        TDateTime Referencia;
        bool Rescisao;
    };
    std::vector<TReciboLido> lidos;
    std::vector<int64_t> doContrato, doImovel;
    ParaCadaLinha("select CODIGORECIBO, CODIGOCONTRATO, CODIGOIMOVEL, DTREFERENCIA, RESCISAO from RECIBO where CODIGOESCRIT = :ESCRIT and "
                      + FaixasDeCodigos("CODIGORECIBO", codigos) + FiltroInclusion("CODIGOIMOVEL", CodigoImovel) + " order by CODIGORECIBO",
                  {CodigoEscrit}, [&](TnSQLPreparado &l) {
                      const int64_t codigo = l.Valor(0).AsInteger();
                      // Accepts only the codes that were asked for, whatever else the condition on
                      // the codes lets through.
                      if (!std::ranges::binary_search(codigos, codigo))
                          return;
                      // The same contract or property may be added many times. The maps read below
                      // hold it once.
                      doContrato.push_back(l.Valor(1).AsInteger());
                      doImovel.push_back(l.Valor(2).AsInteger());
                      lidos.push_back({codigo, doContrato.back(), doImovel.back(), l.Valor(3).AsDateTime(), l.Valor(4).AsBoolean()});
                  });
    const auto contratos = LerContratos(doContrato);
    const auto imoveis = LerImoveis(doImovel);

    Recibos.clear();
    for (const TReciboLido &lido : lidos) {
        const auto contrato = contratos.find(lido.CodigoContrato);
        const auto situado = imoveis.find(lido.CodigoImovel);
        // LerContratos leaves out contracts without a tenant, so their receipts are dropped here,
        // as are those whose property wasn't found.
        if (contrato == contratos.end() || situado == imoveis.end())
            continue;
        const auto &[endereco, tipo] = situado->second;
        // Each receipt needs a property object of its own, even if the property is the same,
        // because CarregarEventos appends the receipt's owners to it. A shared one would collect
        // the owners of several receipts. The contract, in contrast, is shared.
        auto imovel = std::make_shared<nLocEntidadeImovel::TImovel>(lido.CodigoImovel);
        imovel->SetContrato(contrato->second);
        imovel->TipoImovel = tipo;
        imovel->EnderecoCompleto = endereco.EnderecoCompleto;
        imovel->UF = endereco.UF;
        imovel->CEP = endereco.CEP;
        imovel->Municipio = endereco.Municipio;
        imovel->CodigoMunicipio = endereco.CodigoMunicipio;
        Recibos.push_back(std::make_shared<TRecibo>(TReferencia{CodigoEscrit, imovel, lido.Referencia}, lido.Rescisao ? dcSim : dcNao));
        Recibos.back()->CodigoRecibo = lido.Codigo;
    }
}

/// Those that have a tenant.
std::map<int64_t, std::shared_ptr<nLocEntidadeContrato::TContrato>> TnDimob::LerContratos(const std::vector<int64_t> &codigos) const
{
    // Receipts of the same contract later share one object, so a change made through one receipt
    // shows in the others.
    std::map<int64_t, std::shared_ptr<nLocEntidadeContrato::TContrato>> contratos;
    const auto linhas = ExecutarSQL(R"(
        select K.CODIGOCONTRATO, Q.CODIGOPESSOAFIN, Q.NOME, Q.INSCFEDERAL,
            (select min(A.DTCONTRATOINI) from CONTRATOLOCACAO A
             where A.CODIGOESCRIT = K.CODIGOESCRIT and A.CODIGOCONTRATO = K.CODIGOCONTRATO) PRIMEIRADTASSINATURA
        from CONTRATO K left join PESSOAFINANCEIRO Q on Q.CODIGOPESSOAFIN = K.CODIGOPESSOAFIN
        where K.CODIGOESCRIT = :ESCRIT and Q.CODIGOPESSOAFIN is not null and )"
                                        + FaixasDeCodigos("K.CODIGOCONTRATO", codigos),
                                    {CodigoEscrit});
    for (const TnClientDataSet &l = *linhas; !l.Eof(); linhas->Next()) {
        auto contrato = std::make_shared<nLocEntidadeContrato::TContrato>(l["CODIGOPESSOAFIN"].AsInteger());
        contrato->CodigoEscrit = CodigoEscrit;
        contrato->CodigoContrato = l["CODIGOCONTRATO"].AsInteger();
        contrato->Inquilino = {contrato->CodigoInquilino, l["NOME"].AsString(), l["INSCFEDERAL"].AsString()};
        contrato->DataInicioContrato = l["PRIMEIRADTASSINATURA"].AsDateTime();
        // Without a loaded declarant there is no setup to hand over, and the contract keeps what
        // it was built with.
        if (eventos)
            contrato->ConfiguracaoEventos = eventos;
        // Here std::move is just a cast, and the pointer is taken by the assignment after the key
        // has been read from it.
        contratos[contrato->CodigoContrato] = std::move(contrato);
    }
    return contratos;
}

std::map<int64_t, TImovel> TnDimob::LerImoveis(const std::vector<int64_t> &codigos) const
{
    // A property that isn't found has no entry, which CriarRecibos takes as a reason to drop the
    // receipt.
    std::map<int64_t, TImovel> imoveis;
    const auto linhas = ExecutarSQL("select I.CODIGOIMOVEL, " + ColunasImovel + " from IMOVEL I" + JuncoesImovel
                                        + "where I.CODIGOESCRIT = :ESCRIT and " + FaixasDeCodigos("I.CODIGOIMOVEL", codigos),
                                    {CodigoEscrit});
    for (const TnClientDataSet &l = *linhas; !l.Eof(); linhas->Next())
        imoveis[l["CODIGOIMOVEL"].AsInteger()] = {LerEndereco(l, true), TipoImovel(l)};
    return imoveis;
}

/// Their lines, and the owners whom these name.
void TnDimob::CarregarEventos(const std::vector<TRecibo *> &recibos) const
{
    // Owners are appended to the property at the end, so a receipt may go through here only once.
    std::unordered_map<int64_t, TRecibo *> porCodigo;
    std::vector<int64_t> codigos, donos;
    for (TRecibo *recibo : recibos) {
        porCodigo[recibo->CodigoRecibo] = recibo;
        codigos.push_back(recibo->CodigoRecibo);
    }
    // The events are read whole and up front, with the factors by which Somar weighs a line for
    // rent, commission and withheld tax.
    std::unordered_map<int64_t, TEvento> tabela;
    ParaCadaLinha("select CODIGOEVENTO, VLRALUGUEL, VLRCOMISSAO, VLRIRRF from EVENTO", {}, [&](TnSQLPreparado &l) {
        const int64_t codigo = l.Valor(0).AsInteger();
        tabela[codigo] = {.CodigoEvento = codigo,
                          .DimobAluguel = int(l.Valor(1).AsInteger()),
                          .DimobComissao = int(l.Valor(2).AsInteger()),
                          .DimobIRRF = int(l.Valor(3).AsInteger())};
    });
    ParaCadaLinha(
        "select CODIGORECIBO, CODIGOPESSOAFIN, CODIGOEVENTO, TIPOPESSOA, VLRLANC from RECIBOEVENTO where CODIGOESCRIT = :ESCRIT and "
            + FaixasDeCodigos("CODIGORECIBO", codigos) + " order by CODIGORECIBO, SEQ",
        {CodigoEscrit}, [&](TnSQLPreparado &l) {
            const auto recibo = porCodigo.find(l.Valor(0).AsInteger());
            // Lines of receipts that weren't asked for are ignored.
            if (recibo == porCodigo.end())
                return;
            const int64_t pessoa = l.Valor(1).AsInteger();
            const auto tipo = TTipoGrupoPessoa(l.Valor(3).AsInteger());
            recibo->second->CriarReciboEvento(pessoa, tabela[l.Valor(2).AsInteger()], tipo).ValorLancado = l.Valor(4).AsFloat();
            // An owner with several lines or receipts is noted repeatedly, which does no harm,
            // since the names are kept by code.
            if (tipo == gpProprietario)
                donos.push_back(pessoa);
        });
    std::unordered_map<int64_t, std::pair<QString, QString>> nomes;
    ParaCadaLinha("select CODIGOPESSOAFIN, NOME, INSCFEDERAL from PESSOAFINANCEIRO where " + FaixasDeCodigos("CODIGOPESSOAFIN", donos), {},
                  [&](TnSQLPreparado &l) { nomes[l.Valor(0).AsInteger()] = {l.Valor(1).AsString(), l.Valor(2).AsString()}; });
    for (TRecibo *recibo : recibos)
        for (const int64_t dono : recibo->PegarCodigosProprietarios()) {
            // An owner without a person on file gets an empty name and registration but still
            // counts as an owner.
            const auto &[nome, inscricao] = nomes[dono];
            recibo->Referencia.Imovel->Proprietarios.emplace_back(dono, nome).InscrFederal = inscricao;
        }
}

/// With payments of all years: a side counts by its first one.
void TnDimob::CarregarTitulos(bool inquilinoDeOutroAno)
{
    std::vector<int64_t> recibos, codigos;
    for (const auto &recibo : Recibos)
        recibos.push_back(recibo->CodigoRecibo);
    std::vector<TTituloLido> titulos;
    // Titles without a type of person can't be put on either side and are left out.
    ParaCadaLinha("select CODIGORECIBO, CODIGOTITULO, CODIGOPESSOAFIN, TIPOPESSOA from RECIBOTITULOS "
                  "where CODIGOESCRIT = :ESCRIT and TIPOPESSOA is not null and "
                      + FaixasDeCodigos("CODIGORECIBO", recibos),
                  {CodigoEscrit}, [&](TnSQLPreparado &l) {
                      codigos.push_back(l.Valor(1).AsInteger());
                      titulos.push_back({l.Valor(0).AsInteger(), codigos.back(), l.Valor(2).AsInteger(), l.Valor(3).AsInteger()});
                  });

    // One payment for each title. Titles point into this map, so it must not change once they are
    // linked and has to last until AtribuirTitulos has copied what it needs.
    std::unordered_map<int64_t, TTituloBaixa> baixas;
    ParaCadaLinha("select CODIGOTITULO, DTPAGAMENTO, VLRPAGO, VLRBONIFICADO, VLRDESCONTO, VLRJUROS, VLRMULTA from TITULOSBAIXA "
                  "where CODIGOESCRIT = :ESCRIT and "
                      + FaixasDeCodigos("CODIGOTITULO", codigos) + " order by CODIGOTITULO, CODIGOTITULOBAIXA",
                  {CodigoEscrit}, [&](TnSQLPreparado &l) {
                      const auto valor = [&](size_t coluna) { return l.Valor(coluna).AsFloat(); };
                      const TTituloBaixa lida{l.Valor(1).AsDateTime(), valor(2), valor(3), valor(4), valor(5), valor(6)};
                      // The first row of a title, that with the lowest payment code, goes in
                      // unconditionally, even without a date.
                      TTituloBaixa &primeira = baixas.try_emplace(l.Valor(0).AsInteger(), lida).first->second;
                      // It gives way to a dated payment if it has no date itself, or to one of an
                      // earlier year. Payments undated, 2024, 2023 and 2023, in the order of their
                      // codes, leave the third. Within a year the lowest code stays, even if a
                      // later code has an earlier day.
                      if (lida.DataPagamento && (!primeira.DataPagamento || YearOf(lida.DataPagamento) < YearOf(primeira.DataPagamento)))
                          primeira = lida;
                  });
    // Titles that are still open or partly paid.
    std::unordered_set<int64_t> abertos;
    ParaCadaLinha("select CODIGOTITULO from TITULOS where CODIGOESCRIT = :ESCRIT and SITUACAO in (:ABERTO, :PARCIAL) and "
                      + FaixasDeCodigos("CODIGOTITULO", codigos),
                  {CodigoEscrit, stAberto, stParcial}, [&](TnSQLPreparado &l) { abertos.insert(l.Valor().AsInteger()); });
    for (TTituloLido &titulo : titulos) {
        titulo.Aberto = abertos.contains(titulo.CodigoTitulo);
        if (const auto baixa = baixas.find(titulo.CodigoTitulo); baixa != baixas.end()) {
            titulo.Baixa = &baixa->second;
            titulo.Ano = baixa->second.DataPagamento ? YearOf(baixa->second.DataPagamento) : 0;
        }
    }
    // Has to wait until the years are set, since they are part of the order. Both equal_range and
    // AtribuirTitulos depend on it.
    std::ranges::sort(titulos, {}, &TTituloLido::Ordem);

    Comecar(int(Recibos.size()), "Carregando dados dos recibos...");
    for (const auto &recibo : Recibos) {
        // A receipt without titles gets an empty span and stays without payments on both sides.
        AtribuirTitulos(*recibo, std::ranges::equal_range(titulos, recibo->CodigoRecibo, {}, &TTituloLido::CodigoRecibo), AnoCalendario,
                        inquilinoDeOutroAno);
        Avancar();
    }
}

void TnDimob::AcharRecibosEmParte()
{
    // Receipts in which the tenant's title was taken although a title of the tenant is still open.
    // Runs after loading, so receipts that were sorted out aren't listed.
    RecibosEmParte.clear();
    for (const auto &recibo : Recibos)
        if (recibo->TituloInquilino && recibo->Situacao == stParcial)
            RecibosEmParte << QString::number(recibo->CodigoRecibo);
}

// For a single receipt that has no lines yet. False means that it lacks an owner or a tenant and
// can't be split.
bool TnDimob::CarregarEventosNoRecibo(TRecibo &recibo) const
{
    CarregarEventos({&recibo});
    return TemPartes(recibo);
}

// Looks for a payment on either side and of any year, dated or not.
bool TnDimob::ExistemBaixasDeRecibo(const TRecibo &recibo) const
{
    return PegarTemRegistro("RECIBOTITULOS RT join TITULOSBAIXA B on B.CODIGOESCRIT = RT.CODIGOESCRIT and B.CODIGOTITULO = RT.CODIGOTITULO",
                            "RT.CODIGOESCRIT = :ESCRIT and RT.CODIGORECIBO = :RECIBO", {CodigoEscrit, recibo.CodigoRecibo});
}

void TnDimob::CarregarRecibos()
{
    LerRecibos();
    Comecar(1, "Excluindo recibos indesejados");
    // The declaration goes by what the owners were paid, so a receipt that only the tenant paid
    // this year is left out.
    std::erase_if(Recibos, [](const auto &recibo) { return recibo->Titulos.empty(); });
}

void TnDimob::CarregarRecibosInforme()
{
    const bool peloRepasse = BuscaCFGInforme(CodigoEscrit) != 0;
    // When the payment to the owner decides, the tenant may have paid in another year. That title
    // has to be loaded all the same, because GerarInforme skips receipts without a payment by the
    // tenant.
    LerRecibos(peloRepasse);
    Comecar(1, "Analizando base de recibos");
    std::erase_if(Recibos, [&](const auto &recibo) { return !EntraNoInforme(*recibo, peloRepasse); });
}

bool TnDimob::EntraNoInforme(const TRecibo &recibo, bool peloRepasse) const
{
    // For a run of 2024, a rent of 2022 advanced to the owner in 2023 and paid by the tenant in
    // 2024 comes in through the tenant's payment. The run of 2023 leaves it out, since its
    // reference is older than that year.
    const bool repassado = NoAno(BaixaDoRepasse(recibo), AnoCalendario);
    if (peloRepasse)
        return repassado;
    // An old rent that the tenant paid this year comes in also when it was advanced to the owner: no other year has it.
    return NoAno(BaixaDoInquilino(recibo), AnoCalendario) || (repassado && YearOf(recibo.Referencia.DataReferencia) >= AnoCalendario);
}

// ---- the sheets

void TnDimob::ParaCadaRendimento(const std::function<void(const TReciboDimob &, const TRendimento &)> &acao)
{
    // Checked only after the shares are worked out, so that choosing one owner doesn't change how
    // the rounding difference is settled.
    const TnInclusao pedido(CodigoProprietario);
    Comecar(int(Recibos.size()), "Gerando Fichas Locação");
    for (const auto &recibo : Recibos) {
        // Lives for one pass of the loop, so acao must not keep references to it or to its shares.
        TReciboDimob partes(*recibo);
        partes.CalcularRendimentos();
        for (const TRendimento &parte : partes.Rendimentos)
            if (pedido.Tem(parte.CodigoProprietario))
                acao(partes, parte);
        Avancar();
    }
}

void TnDimob::Gerar()
{
    ParaCadaRendimento([this](const TReciboDimob &recibo, const TRendimento &parte) {
        // Months are counted from 1 and TMeses from 0, so January becomes 0.
        Acumular(PegarFichaLocacaoCorreta(recibo, parte.CodigoProprietario).getRentimento(TMeses(recibo.PegarMesDeclaracao() - 1)), parte);
    });
}

void TnDimob::GerarInforme()
{
    const bool peloRepasse = BuscaCFGInforme(CodigoEscrit) != 0;
    const auto inquilinoDe = [&](const TRecibo &recibo) {
        // Dereferences the tenant's title unless peloRepasse is set, so callers must first make
        // sure that there is one. Both do.
        return peloRepasse ? recibo.Contrato().Inquilino.CodigoPessoaFin : recibo.TituloInquilino->CODIGOPESSOAFIN;
    };
    std::vector<int64_t> codigos;
    for (const auto &recibo : Recibos)
        if (recibo->TituloInquilino)
            codigos.push_back(inquilinoDe(*recibo));
    // Addresses are read in one go before the sheets, which saves a query for each share.
    const std::map<int64_t, TPessoa> inquilinos = DadosInquilinos(codigos);
    ParaCadaRendimento([&](const TReciboDimob &partes, const TRendimento &parte) {
        const TRecibo &recibo = partes.Recibo;
        // Fetched before the test below, so a receipt without a payment by the tenant still opens
        // a sheet for its contract and owner, though it adds no amount.
        TFichaRendimento &ficha = PegarFichaLocacaoInforme(partes, parte.CodigoProprietario);
        const TTituloBaixa *recebido = BaixaDoInquilino(recibo), *repassado = BaixaDoRepasse(recibo);
        if (!recebido)
            return;
        const nLocEntidadeContrato::TPessoa &doContrato = recibo.Contrato().Inquilino;
        const int64_t codigo = inquilinoDe(recibo);
        const auto inquilino = inquilinos.find(codigo);
        // The month is that of the payment to the owner, or of the tenant's if no owner was paid.
        // Paid by the tenant in March and passed on in April, a rent goes to April, index 3.
        TRendimento &mes = ficha.getRentimento(TMeses(MonthOf((repassado ? repassado : recebido)->DataPagamento) - 1));
        // Name and registration come from the contract, the address from the person with this
        // code. A second receipt in the same month overwrites the tenant, while the amounts add
        // up.
        mes.Inquilino = {codigo, AjustarTexto(doContrato.Nome), doContrato.InscrFederal,
                         inquilino != inquilinos.end() ? inquilino->second.Endereco : TEndereco()};
        Acumular(mes, parte);
    });
}

TFichaRendimento &TnDimob::PegarFichaLocacaoCorreta(const TReciboDimob &recibo, int64_t proprietario)
{
    const nLocEntidadeContrato::TContrato &contrato = recibo.Recibo.Contrato();
    // The size before adding is the position that the new sheet will get. A position stays right
    // when the list grows, which a pointer might not.
    const auto [lugar, nova] = fichas.try_emplace({contrato.CodigoContrato, proprietario}, ListaRendimentos.size());
    if (!nova)
        return ListaRendimentos.at(lugar->second);

    const auto declarada = [](const nLocEntidadeContrato::TPessoa &p) {
        return TPessoa{p.CodigoPessoaFin, AjustarTexto(p.Nome), LimparStrToInteger(p.InscrFederal)};
    };
    const nLocEntidadeImovel::TImovel &i = *recibo.Recibo.Referencia.Imovel;
    // An owner not found in the property is declared by code alone.
    const auto dono = std::ranges::find(i.Proprietarios, proprietario, &nLocEntidadeImovel::TProprietario::CodigoPessoaFin);
    // The contract's data come from the first receipt that opens the sheet, and later receipts
    // just add amounts. Callers use the returned reference at once, before another sheet is added.
    return ListaRendimentos.Add(
        {{.Proprietario = dono != i.Proprietarios.end() ? declarada(*dono) : TPessoa{proprietario},
          .Inquilino = declarada(contrato.Inquilino),
          .NumeroContrato = contrato.CodigoContrato,
          .SequenciaLocacao = std::ssize(ListaRendimentos) + 1,
          .DataContrato = contrato.DataInicioContrato,
          .CodigoImovel = i.CodigoImovel,
          .Imovel = {{AjustarTexto(i.EnderecoCompleto), i.UF, i.CEP, i.Municipio, i.CodigoMunicipio}, i.TipoImovel}}});
}

TFichaRendimento &TnDimob::PegarFichaLocacaoInforme(const TReciboDimob &recibo, int64_t proprietario)
{
    TFichaRendimento &ficha = PegarFichaLocacaoCorreta(recibo, proprietario);
    // Done on each call, also for a sheet that already exists.
    ficha.DadosContrato.Inquilino.Codigo = 0; // each month names its own
    return ficha;
}

}
