/*
 * Stores the titles of one document as rows of the receivable or payable table, chosen by
 * TipoDocumento, and checks whether stored ones may be removed. Saving runs in one database
 * transaction wrapped by Numerando, which gives the titles their old codes back on failure.
 * Receivables can take a promissory note or a boleto on the way. Boleto numbers are counted in
 * memory from the last stored one, so a run has to start the configuration, emit, and then store
 * the count before the commit.
 */
#include "nFprEntidadeTitulo.h"
#include "nCodigoOuNulo.h"
#include "nFprEmissorBoletos.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nFprEmissorBoletos;
using namespace nFprTipos;

namespace nFprEntidadeTitulo {

namespace {

constexpr char DoBoleto[] = "CODIGOESCRIT = :ESCRIT and CODIGOBOLETO = :BOLETO";

TnDadosBoleto DadosBoleto(const TnTitulosFinanceiro &t) { return {t.CodigoTitulo, t.CodigoPessoaFin, t.Valor, t.DataLcto, t.DataVencto}; }

/// The columns of both tables differ in a word and a syllable.
QString DoTipo(TTipoTitulo tipo, QString texto)
{
    // A type other than ttReceber gets the payable names, so callers test for ttNenhum first. For
    // a receivable, "CODIGO<TIPO>CAB" becomes CODIGORECEBERCAB and "SALDO<T>" becomes SALDOREC.
    return texto.replace("<TIPO>", tipo == ttReceber ? "RECEBER" : "PAGAR").replace("<T>", tipo == ttReceber ? "REC" : "PAG");
}

// The caller's own columns and values go in front and the common ones are appended, so both lists
// have to keep the same order. A new column needs its value at the same position.
void Incluir(TTipoTitulo tipo, const TnTitulosFinanceiro &t, const QString &maisColunas, VariantList valores)
{
    valores.insert(valores.end(),
                   {t.CodigoEscrit, t.Cabecalho, t.CodigoTitulo, CodigoOuNulo(t.CodigoConta), CodigoOuNulo(t.CodigoPessoaFin),
                    t.SituacaoDoc, t.Documento, t.Historico, t.DataLcto.Data(), t.DataVencto.Data(), t.Valor, t.Saldo, t.Nominal, t.Juro,
                    t.Multa, t.Desconto, t.Tarifa, t.OrigemDoc, t.Parcela});
    // The leading comma joins this list to maisColunas, which therefore can't be empty.
    const QString colunas = ", CODIGOESCRIT, CODIGO<TIPO>CAB, CODIGO<TIPO>, CODIGOCONTA, CODIGOPESSOAFIN, SITUACAO<T>, DOCUMENTO<T>, "
                            "HISTORICO<T>, DATALANCAMENTO<T>, DATAVENCIMENTO<T>, VALOR<T>, SALDO<T>, NOMINAL<T>, JURO<T>, MULTA<T>, "
                            "DESCONTO<T>, TARIFA<T>, ORIGEM<T>, PARCELA<T>";
    InsertRegistro(DoTipo(tipo, "FPRCONTA<TIPO>"), maisColunas + DoTipo(tipo, colunas), valores);
}

}

// Constructor and destructor are defined here because the header only declares TnEmissorBoletos,
// and the unique_ptr needs the complete type to delete it.
TnListaTitulos::TnListaTitulos() = default;
TnListaTitulos::~TnListaTitulos() = default;

TnListaTitulos &TnListaTitulos::GetInstance() { return TnSingleton<TnListaTitulos>::GetInstance(); }

void TnListaTitulos::Clear()
{
    CodigoEscrit = Cabecalho = CodigoPessoaFin = NumeroNF = CodigoConta = CodigoHist = ConfigBoleto = 0;
    Parcelas = DiasVencto = 0;
    ValorTitulo = 0;
    DataLcto = DataEntrada = DataVencto = {};
    Mensagem = SerieNF = EspecieNF = ChaveNFe = DescrTipoDocCab = Complemento = QString();
    ListaTitulos.clear();
    // The emitter is dropped as well, but nossoNumero and boletosExcluir stay as they were;
    // RemoverTitulos empties the latter itself.
    FinalizarConfiguracoesBoleto();
}

void TnListaTitulos::SalvarTitulos()
{
    Mensagem.clear();
    try {
        // The transaction lives inside the function given to Numerando, so on an error it has
        // ended before the codes are put back and the message is made.
        Numerando([this] {
            TnTransacao transacao;
            if (TipoDocumento == ttReceber)
                SalvarContasReceber();
            else if (TipoDocumento == ttPagar)
                SalvarContasPagar();
            transacao.Commit();
        });
    } catch (const std::exception &erro) {
        Mensagem = "Erro ao tentar salvar títulos. Erro: " + MensagemDe(erro);
    }
}

// Notes both codes of the titles before gravar runs and restores them by position when it raises,
// so gravar must not add, remove or reorder titles. A title that came without a boleto and was
// given 57 has none again.
void TnListaTitulos::Numerando(const std::function<void()> &gravar)
{
    std::vector<std::pair<Nullable<int64_t>, Nullable<int64_t>>> antes;
    for (const auto &titulo : ListaTitulos)
        antes.emplace_back(titulo->Boleto, titulo->CodigoNotaPromissoria);
    try {
        gravar();
    } catch (...) {
        for (auto anterior = antes.begin(); const auto &titulo : ListaTitulos)
            std::tie(titulo->Boleto, titulo->CodigoNotaPromissoria) = *anterior++;
        throw;
    }
}

void TnListaTitulos::SalvarContasReceber()
{
    const auto fim = qScopeGuard([this] { FinalizarConfiguracoesBoleto(); });
    // Notes win over boletos: with GerarNotaPromissoria set, a ConfigBoleto of 2 has no effect
    // here.
    const bool comBoletos = !GerarNotaPromissoria && ConfigBoleto > 0;
    if (comBoletos)
        IniciarConfiguracoesBoleto();
    for (const auto &titulo : ListaTitulos) {
        if (GerarNotaPromissoria)
            titulo->CodigoNotaPromissoria = GerarPromissoria(*titulo);
        else if (comBoletos) {
            titulo->Boleto = GerarBoletos(*titulo);
            titulo->CodigoNotaPromissoria = 0;
        }
        // A title that gets neither a note nor a boleto in this run is still written with the
        // Boleto that the caller put on it.
        Incluir(ttReceber, *titulo, "CODIGOBOLETO, CODIGONOTAPROMISSORIA",
                {CodigoOuNulo(titulo->Boleto.value_or(0)), GerarNotaPromissoria ? Variant(*titulo->CodigoNotaPromissoria) : Variant()});
    }
    // The count is stored once, after the last title, and still inside the transaction of
    // SalvarTitulos, so numbers and boletos stand or fall together.
    if (comBoletos)
        AtualizarNossoNumero();
}

void TnListaTitulos::SalvarContasPagar()
{
    for (const auto &titulo : ListaTitulos)
        Incluir(ttPagar, *titulo, "CODIGOBARRAS", {""});
}

int64_t TnListaTitulos::GerarPromissoria(const TnTitulosFinanceiro &item)
{
    // Codes count within the office, while the printed number of the note is the instalment: the
    // third one gets note number 3.
    return IncluirComProximoCodigo(
        "NOTAPROMISSORIA", "CODIGONOTAPROMISSORIA", "CODIGOESCRIT = :ESCRIT", {item.CodigoEscrit}, [&](int64_t codigo) {
            InsertRegistro(
                "NOTAPROMISSORIA",
                "CODIGOESCRIT, CODIGONOTAPROMISSORIA, VALORPROMISSORIA, DATAEMISSAO, DATAVENCIMENTO, NUMERONOTAPROMISSORIA, CODIGOPESSOAFIN",
                {item.CodigoEscrit, codigo, item.Valor, item.DataLcto.Data(), item.DataVencto.Data(), item.Parcela,
                 CodigoOuNulo(item.CodigoPessoaFin)});
        });
}

void TnListaTitulos::IniciarConfiguracoesBoleto()
{
    emissor = std::make_unique<TnEmissorBoletos>(CodigoEscrit, ConfigBoleto, CodigoPessoaFin);
    // Office and configuration are copied beside the count, so AtualizarNossoNumero still stores
    // to the right place after the emitter is gone.
    nossoNumero = {CodigoEscrit, ConfigBoleto, emissor->NossoNumeroGravado()};
}

int64_t TnListaTitulos::GerarBoletos(const TnTitulosFinanceiro &item)
{
    if (!emissor)
        IniciarConfiguracoesBoleto();
    // The increment comes first: with 120 stored, the first boleto gets 121 and the next 122. The
    // count reaches the database only through AtualizarNossoNumero.
    return emissor->Emitir(DadosBoleto(item), ++nossoNumero.Ultimo, TnEmissorBoletos::DoEscritorio);
}

void TnListaTitulos::AtualizarNossoNumero()
{
    TnEmissorBoletos::GravarNossoNumero(nossoNumero.CodigoEscrit, nossoNumero.Configuracao, nossoNumero.Ultimo);
}

void TnListaTitulos::FinalizarConfiguracoesBoleto() { emissor.reset(); }

// Unlike SalvarTitulos, this raises on failure. Without a title that has a boleto it returns
// before opening a transaction or an emitter.
void TnListaTitulos::RecriarBoleto()
{
    const auto temBoleto = [](const auto &titulo) { return titulo->Boleto.value_or(0) > 0; };
    if (std::ranges::none_of(ListaTitulos, temBoleto))
        return;
    const auto fim = qScopeGuard([this] { FinalizarConfiguracoesBoleto(); });
    TnTransacao transacao;
    IniciarConfiguracoesBoleto();
    for (const auto &titulo : ListaTitulos) {
        if (!temBoleto(titulo))
            continue;
        const int64_t boleto = *titulo->Boleto;
        // The title lets go of the boleto before the row is deleted, and is linked again once the
        // new one exists under the same code. Only the bank's running number changes.
        UpDateValorCampo("FPRCONTARECEBER", "CODIGOBOLETO", {}, DoBoleto, {CodigoEscrit, boleto});
        LimpaRegistro("BOLETO", DoBoleto, {CodigoEscrit, boleto});
        emissor->Reemitir(DadosBoleto(*titulo), ++nossoNumero.Ultimo, boleto);
        UpDateValorCampo("FPRCONTARECEBER", "CODIGOBOLETO", boleto,
                         "CODIGOESCRIT = :ESCRIT and CODIGORECEBERCAB = :CAB and CODIGORECEBER = :TITULO",
                         {CodigoEscrit, titulo->Cabecalho, titulo->CodigoTitulo});
    }
    AtualizarNossoNumero();
    transacao.Commit();
}

void TnListaTitulos::RemoverTitulos()
{
    Mensagem.clear();
    boletosExcluir.clear();
    try {
        if (TipoDocumento == ttReceber || TipoDocumento == ttPagar)
            Mensagem = ImpedimentoDeRemover();
    } catch (const std::exception &erro) {
        Mensagem = "Erro ao tentar remover títulos. Erro: " + MensagemDe(erro);
    }
}

// Returns at the first title that blocks the removal, so boletosExcluir may be half filled then
// and counts only when the answer is empty.
QString TnListaTitulos::ImpedimentoDeRemover()
{
    // The aliases SITUACAO and ORIGEM let one loop read both tables.
    const auto titulos = ExecutarSQL(DoTipo(TipoDocumento,
                                            "select T.*, SITUACAO<T> SITUACAO, ORIGEM<T> ORIGEM from FPRCONTA<TIPO> T "
                                            "where CODIGOESCRIT = :ESCRIT and CODIGO<TIPO>CAB = :CAB order by CODIGO<TIPO>"),
                                     {CodigoEscrit, Cabecalho});
    for (const TnClientDataSet &t = *titulos; !t.Eof(); titulos->Next()) {
        // The range test relies on the order of the enumeration: the states from sdParcial to
        // sdNegociado have to stay next to each other.
        if (const int64_t situacao = t["SITUACAO"].AsInteger(); situacao >= sdParcial && situacao <= sdNegociado)
            return "Não é permitido remover um título que esteja negociado, quitado ou parcialmente quitado!";
        if (t["ORIGEM"].AsInteger() == ogNegociado)
            return "Não é permitido remover um título originado de uma negociação!";
        // The type is tested first because this column is written for receivables alone.
        if (TipoDocumento == ttReceber && !t["CODIGOBOLETO"].IsNull())
            boletosExcluir.push_back(t["CODIGOBOLETO"].AsInteger());
    }
    return {};
}

}
