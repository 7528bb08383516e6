/*
 * Builds the in-memory datasets that a totals run fills, and controls how they are ordered, linked
 * and positioned. One table of definitions drives it all: the datasets are created from it once
 * and emptied later, unlinked while rows are added, and linked to their masters afterwards in the
 * order the user chose. The tree of breaks is walked through clones, which leaves cdsQuebra on its
 * row. A TnPosicoes object notes where the datasets stand and puts them back when it is destroyed.
 */
#include "nFpaResultadosTotais.h"
#include "nUtil.h"

namespace nFpaDPListarFpaTotal_U {
namespace {

using R = TnFpaResultadosTotais;

// The constructor converts implicitly, so a bare name in the definitions below is an integer
// column.
struct TnColuna {
    TnColuna(const char *nome, TnFieldType tipo = ftInteger, int tamanho = 0) : Nome(nome), Tipo(tipo), Tamanho(tamanho) {}
    const char *Nome;
    TnFieldType Tipo;
    int Tamanho; ///< of a text; the decimals of ftFMTBcd
};
TnColuna Texto(const char *nome, int tamanho) { return {nome, ftString, tamanho}; }
TnColuna Data(const char *nome) { return {nome, ftDate}; }
TnColuna Real(const char *nome) { return {nome, ftFloat}; }
TnColuna Decimal(const char *nome, int casas = 2) { return {nome, ftFMTBcd, casas}; }

// Describes one dataset by pointers to members, so that a single static table serves every object.
// Ligados counts from the left of Ordem: cdsCE has 2, so it follows its master by IDQuebra and
// CodigoFuncContr, and CodigoEvento only sorts.
struct TnDefinicao {
    TnClientDataSet R::*Dados;
    std::vector<TnColuna> Colunas;
    const char *Ordem;
    TnClientDataSet R::*Mestre = nullptr;
    int Ligados = 1; ///< how many columns of the order equal the master's
};

/// Masters stand before their details.
const std::vector<TnDefinicao> &Definicoes()
{
    // Shared by cdsProv and cdsDesc, which have the same columns.
    static const std::vector<TnColuna> evento{"CodigoFuncContr", "CodigoEvento", Texto("DescrEvento", 50), "TipoEvento", "IDQuebra"};
    // clang-format off
    static const std::vector<TnDefinicao> definicoes{
        {&R::cdsQuebra, {"IDQuebra", Texto("Descr", 100), "IDQuebraPai", "Nivel", Texto("Codigo", 20)}, "IDQuebra"},
        {&R::cdsCETotal, {"IDQuebra", "CodigoEvento", Real("BaseCalculo"), Real("Referencia"), Real("Valor")},
         "IDQuebra;CodigoEvento", &R::cdsQuebra},
        {&R::cdsProvTotal, {"IDQuebra", "CodigoEvento"}, "IDQuebra;CodigoEvento", &R::cdsQuebra},
        {&R::cdsDescTotal, {"IDQuebra", "CodigoEvento"}, "IDQuebra;CodigoEvento", &R::cdsQuebra},
        {&R::cdsTipoContrato, {"CodigoTipoContr", "IDQuebra", Texto("CalculaINSSEmp", 1)}, "IDQuebra;CodigoTipoContr", &R::cdsQuebra},
        {&R::cdsSituacao, {"IDQuebra", "CodigoSit", "QtdeFunc"}, "IDQuebra;CodigoSit", &R::cdsQuebra},
        {&R::cdsDebitoGPS, {"ChaveDebitoGPS", "IDQuebra", "TipoGPS", Texto("ClassiForgan", 20)}, "IDQuebra;ChaveDebitoGPS", &R::cdsQuebra},
        {&R::cdsDebitoSindical, {"ChaveDebitoSind", "IDQuebra"}, "IDQuebra", &R::cdsQuebra},

        {&R::cdsQuebraFunc,
         {"IDQuebraFunc", "CodigoFuncContr", "IDQuebra", Texto("NomeFunc", 50), Texto("Chapeira", 6), "TipoQuebraCaixa", Real("ValorAula")},
         "IDQuebra;CodigoFuncContr"},
        // An apportioned contract has a row for each of its breaks.
        {&R::cdsFunc,
         {"CodigoFuncContr", "CodigoEstab", Texto("ClassifOrgan", 20), "CodigoOutEmp", "CodigoLocalCtb", Texto("NomeFunc", 50),
          "CodigoProfTipoAula", "CodigoTipoContr", Data("DataSalario"), "CodigoCargo", "CodigoEscala", "TipoSalario", "CodigoSind",
          Texto("Chapeira", 20), "FormaCalculo", Real("ValorSalario"), Texto("CPFFUNC", 20), "IDQuebra"},
         "CodigoFuncContr;IDQuebra", &R::cdsQuebraFunc, 2},
        {&R::cdsCE,
         {"ID", "IDQuebra", "CodigoFuncContr", "CodigoEvento", Real("BaseCalculo"), Real("Referencia"), Real("Valor"),
          Texto("DescrEvento", 50), "TipoEvento", "CodigoProced", Texto("CodigoEstrut", 20), "TipoReferencia"},
         "IDQuebra;CodigoFuncContr;CodigoEvento", &R::cdsQuebraFunc, 2},
        {&R::cdsProv, evento, "IDQuebra;CodigoFuncContr;CodigoEvento", &R::cdsQuebraFunc, 2},
        {&R::cdsDesc, evento, "IDQuebra;CodigoFuncContr;CodigoEvento", &R::cdsQuebraFunc, 2},
        {&R::cdsIC, {"ID", "IDQuebra", "CodigoFuncContr", "CodigoPerCalculo", "Seq", "Complementar"},
         "IDQuebra;CodigoFuncContr", &R::cdsQuebraFunc, 2},
        {&R::cdsCESituacao, {"IDQuebra", "CodigoSit", "TipoEvento", Real("Valor")}, "IDQuebra;CodigoSit;TipoEvento", &R::cdsQuebraFunc},
        {&R::cdsPensaoJudicial,
         {"CodigoFuncContr", Texto("CodigoEstrut", 20), Data("DataInicialFerias"), "Complementar", Data("DataFinalFerias"),
          Data("DataAbono"), "CodigoBenef", Texto("NomeBenef", 50), Decimal("PercValor"), Decimal("TipoPgto"), Decimal("Valor"),
          "DiasFerias", Decimal("DiasAbono")},
         "CodigoFuncContr;NomeBenef", &R::cdsQuebraFunc},
        {&R::cdsPlanoSaude,
         {"CodigoFuncContr", "TipoDespesa", Data("DataInicialFerias"), Data("DataFinalFerias"), Data("DataAbono"), "DiasFerias",
          "DiasAbono", "Complementar", "CodigoOutEmp", Texto("NomeOutEmp", 50), "CodigoDepend", "SEQ", Decimal("Valor"),
          Texto("NomeBenef", 50)},
         "CodigoFuncContr;CodigoOutEmp;TipoDespesa;NomeBenef", &R::cdsQuebraFunc},
        {&R::cdsResc, {"CodigoFuncContr", "Complementar", "CodigoCausa", "TipoRescisao"}, "CodigoFuncContr;Complementar", &R::cdsFunc},
        {&R::cdsProv13, {"CodigoFuncContr", Data("Compet")}, "CodigoFuncContr;Compet", &R::cdsFunc},
        {&R::cdsAfast, {"CodigoFuncContr", Data("DataAfast"), "Seq", "CodigoSit", "TipoSit", Data("DataTermino")},
         "CodigoFuncContr;DataAfast;Seq", &R::cdsFunc},
        {&R::cdsPeriodoAquis, {"CodigoFuncContr", Data("DataInicial")}, "CodigoFuncContr;DataInicial", &R::cdsFunc},
        {&R::cdsProvFer, {"CodigoFuncContr", Data("DataInicial"), Data("Compet")},
         "CodigoFuncContr;DataInicial;Compet", &R::cdsPeriodoAquis, 2},
        {&R::cdsReciboFerias,
         {"CodigoFuncContr", Data("DataInicial"), Data("DataInicialFerias"), Data("DataFinalFerias"), Real("DiasAbono")},
         "CodigoFuncContr;DataInicial;DataInicialFerias", &R::cdsPeriodoAquis, 2},

        {&R::cdsQuebraTerc, {"CodigoTerc", "IDQuebra"}, "IDQuebra;CodigoTerc"},
        {&R::cdsTerc,
         {"CodigoTerc", "CodigoEstab", Texto("ClassifOrgan", 20), "CodigoOutEmp", "CodigoLocalCtb", "CodigoCargo", "CodigoTipoContr"},
         "CodigoTerc;CodigoEstab;ClassifOrgan;CodigoOutEmp;CodigoLocalCtb", &R::cdsQuebraTerc},
        {&R::cdsTercPgto, {"CodigoTerc", "IDQuebra", Data("Compet"), "Seq"}, "CodigoTerc;IDQuebra", &R::cdsQuebraTerc, 2},
        {&R::cdsTercPgtoServ,
         {"CodigoTerc", "IDQuebra", Data("Compet"), "Seq", "CodigoEmpresa", "CodigoServico", "CodigoProcessoJudAdm", Real("Valor"),
          Real("ValorRetido")},
         "CodigoEmpresa;CodigoTerc;Seq"},
        {&R::cdsTercPgtoTotal,
         {"CodigoTerc", "IDQuebra", Real("ValorBruto"), Real("Descontos"), Real("BaseGPS"), Real("IRRetido"), Real("ContribTerc"),
          Real("ValorINSS"), Real("PensaoJud"), Real("ValorISS"), Real("AcresSAT"), Real("ValorINSSEmpresa"), Real("ValorINSSAutonomos")},
         "CodigoTerc;IDQuebra", &R::cdsQuebraTerc, 2},

        {&R::cdsQuebraOutEmp, {"CodigoOutEmp", "IDQuebra"}, "IDQuebra;CodigoOutEmp"},
        {&R::cdsOutEmp, {"CodigoOutEmp", "CodigoEstab", Texto("ClassifOrgan", 20), "CodigoLocalCtb"},
         "CodigoOutEmp;CodigoEstab;ClassifOrgan;CodigoLocalCtb", &R::cdsQuebraOutEmp},
        {&R::cdsOutEmpPgto, {"CodigoOutEmp", "IdQuebra", Data("Compet"), "Seq"}, "CodigoOutEmp;IdQuebra", &R::cdsQuebraOutEmp, 2},
        {&R::cdsOutEmpPgtoTotal, {"CodigoOutEmp", "IdQuebra", Real("ValorBruto"), Real("BaseCalculoINSS"), Real("ValorGPS")},
         "CodigoOutEmp;IdQuebra", &R::cdsQuebraOutEmp, 2},

        {&R::cdsFunc13TercForaMes12, {"CodigoEmpresa", "CodigoFuncContr"}, "CodigoEmpresa;CodigoFuncContr"},
        {&R::cdsRateio, {"ID", Decimal("CodigoCentroCusto", 4), "CodigoOutEmp"}, "CodigoOutEmp;CodigoCentroCusto"},
        {&R::cdsTotalRegra, {"IDQuebra", "IDRegra", "Tipo", "Codigo", Real("Valor")}, "IDQuebra;IDRegra;Tipo;Codigo"},
    };
    // clang-format on
    return definicoes;
}

// A clone shares the rows of its source but has an order and a current row of its own. The source
// must be open already.
void Clonar(TnClientDataSet &clone, TnClientDataSet &origem, const char *ordem)
{
    clone.CloneCursor(origem);
    clone.SetIndexFieldNames(ordem);
}

// Reads the values of the index fields at a position, which must exist. An order may carry an
// option after the name, so "NomeFunc CI" is cut to "NomeFunc" before the field is looked up.
VariantList ChaveNaPosicao(TnClientDataSet &dados, int posicao)
{
    VariantList chave;
    dados.NaPosicao(posicao, [&] {
        for (const QString &campo : SepararNomes(dados.IndexFieldNames()))
            chave.push_back(dados[campo.section(u' ', 0, 0)].AsVariant());
    });
    return chave;
}

}

void TnFpaResultadosTotais::CriarDataSet()
{
    // On later calls the fields and clones are there already, and only the rows go. The links are
    // taken off first, so that the details are emptied and refilled free of their masters' ranges.
    if (cdsQuebra.Active()) {
        SoltarDetalhes();
        for (const TnDefinicao &definicao : Definicoes())
            (this->*definicao.Dados).EmptyDataSet();
        return;
    }
    for (const TnDefinicao &definicao : Definicoes()) {
        TnClientDataSet &dados = this->*definicao.Dados;
        // The one size serves as length or as decimals: Texto("Descr", 100) passes 100 and 0,
        // Decimal("CodigoCentroCusto", 4) passes 0 and 4.
        for (const TnColuna &coluna : definicao.Colunas)
            dados.AddField(coluna.Nome, coluna.Tipo, coluna.Tipo == ftString ? coluna.Tamanho : 0,
                           coluna.Tipo == ftFMTBcd ? coluna.Tamanho : 0);
        // The rows are never applied to a database, so a log of changes would only cost memory.
        dados.nLogChanges = false;
        dados.SetIndexFieldNames(definicao.Ordem);
        dados.CreateDataSet();
    }
    cdsCE["Valor"].OnGetText = cdsCEValorGetText;
    Clonar(cdsQuebraNivelCodigo, cdsQuebra, "Nivel;Codigo;IDQuebraPai");
    Clonar(FCDSCloneQuebraPai, cdsQuebra, "IDQuebraPai;Descr");
    Clonar(FCDSCloneQuebra, cdsQuebra, "IDQuebra;Descr");
    Clonar(porPai, cdsQuebra, "IDQuebraPai;Descr");
    Clonar(porID, cdsQuebra, "IDQuebra");
    Clonar(cdsCEClone, cdsCE, "CodigoFuncContr;CodigoEstrut");
}

// Changes only the text shown; sums still read the number in the field.
void TnFpaResultadosTotais::cdsCEValorGetText(TField &campo, QString &texto, bool) { texto = Dinheiro(campo.AsFloat()); }

void TnFpaResultadosTotais::SoltarDetalhes()
{
    // The order goes back to that of the definition as well, because LigarDetalhes may have put a
    // name or type in place of the code that keyed searches expect.
    for (const TnDefinicao &definicao : Definicoes()) {
        (this->*definicao.Dados).SetMaster(nullptr);
        (this->*definicao.Dados).SetIndexFieldNames(definicao.Ordem);
    }
}

void TnFpaResultadosTotais::LigarDetalhes(int64_t ordemFunc, int64_t ordemEvento)
{
    // Only the last column of an order is exchanged, since those before it carry the link or the
    // break. Event order 2 sorts cdsCE by "IDQuebra;CodigoFuncContr;DescrEvento CI"; a number
    // outside 1 to 3 keeps the code.
    static const QStringList deFunc{"CodigoFuncContr", "NomeFunc CI", "Chapeira"}, deEvento{"CodigoEvento", "DescrEvento CI", "TipoEvento"};
    for (const TnDefinicao &definicao : Definicoes()) {
        TnClientDataSet &dados = this->*definicao.Dados;
        QStringList ordem = SepararNomes(definicao.Ordem);
        if (&dados == &cdsQuebraFunc)
            ordem.last() = deFunc.value(ordemFunc - 1, ordem.last());
        if (&dados == &cdsCE || &dados == &cdsProv || &dados == &cdsDesc)
            ordem.last() = deEvento.value(ordemEvento - 1, ordem.last());
        if (definicao.Mestre)
            dados.SetMaster(&(this->*definicao.Mestre), ordem.first(definicao.Ligados).join(u';'), ordem.join(u';'));
        else
            dados.SetIndexFieldNames(ordem.join(u';'));
        // Since masters come first in the table, each detail is set to its first row under a
        // master that already stands on its own.
        dados.First();
    }
    FCDSCloneQuebraPai.First();
    FCDSCloneQuebra.First();
}

std::vector<int64_t> TnFpaResultadosTotais::AteARaiz(int64_t quebra)
{
    // Lists the break itself first and the root last: if 5 lies under 2 and 2 under root 1, the
    // result is 5, 2, 1. The root's empty parent reads as 0, which no break has, and that ends the
    // loop. An unknown break gives an empty list.
    std::vector<int64_t> caminho;
    for (; porID.FindKey({quebra}); quebra = porID["IDQuebraPai"].AsInteger())
        caminho.push_back(quebra);
    return caminho;
}

std::vector<int64_t> TnFpaResultadosTotais::Filhas(int64_t quebra)
{
    // Returns the direct children only, ordered by description. They are gathered before the
    // caller sees any, so it may call this again for a child, although that sets another range on
    // porPai.
    std::vector<int64_t> filhas;
    for (porPai.SetRange({quebra}); !porPai.Eof(); porPai.Next())
        filhas.push_back(porPai["IDQuebra"].AsInteger());
    return filhas;
}

TnFpaResultadosTotais::TnPosicoes::TnPosicoes(TnFpaResultadosTotais &resultados)
{
    for (const TnDefinicao &definicao : Definicoes()) {
        TnClientDataSet &dados = resultados.*definicao.Dados;
        // These three have no master, yet a total may set ranges on them, so their range is noted
        // along with their row. Other datasets without a master, apart from cdsQuebra, are not
        // restored.
        const bool pessoas =
            &dados == &resultados.cdsQuebraFunc || &dados == &resultados.cdsQuebraTerc || &dados == &resultados.cdsQuebraOutEmp;
        if (!pessoas && !definicao.Mestre && &dados != &resultados.cdsQuebra)
            continue;
        // A bookmark can't tell a loop that has run off the end from one on the last row, hence
        // the two flags.
        TnPosicao &posicao = posicoes.emplace_back(TnPosicao{&dados, dados.GetBookmark(), dados.Bof(), dados.Eof()});
        // The rows don't change after the run, so that a range is as good as its first and last key. No break has the number 0.
        if (pessoas) {
            // For an empty range the key 0 matches no row, so it is restored as empty. Rows (2,
            // 10) to (2, 14) are kept as those two keys.
            posicao.De = dados.IsEmpty() ? VariantList{0} : ChaveNaPosicao(dados, 0);
            posicao.Ate = dados.IsEmpty() ? VariantList{0} : ChaveNaPosicao(dados, dados.RecordCount() - 1);
        }
    }
}

TnFpaResultadosTotais::TnPosicoes::~TnPosicoes()
{
    // Goes through masters before details, because moving a master sets its details to a new range
    // and would undo a position already restored.
    for (const TnPosicao &posicao : posicoes) {
        TnClientDataSet &dados = *posicao.Dados;
        if (!posicao.De.empty())
            dados.SetRange(posicao.De, posicao.Ate);
        // Checked after the range is set, which may itself move the row. A dataset already in
        // place is left alone, so its details aren't disturbed.
        if (dados.GetBookmark() == posicao.Linha && dados.Bof() == posicao.Bof && dados.Eof() == posicao.Eof)
            continue;
        // Last and First bring back the Eof and Bof flags, which going to a bookmark would clear;
        // a caller's loop that had reached its end would otherwise go on.
        if (posicao.Eof)
            dados.Last();
        else if (posicao.Bof)
            dados.First();
        else
            dados.GotoBookmark(posicao.Linha);
    }
}

}
