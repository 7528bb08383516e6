/*
 * Builds the rows of the social-security base from the lines of entries and exits, keyed by
 * origin, establishment, CFOP, work, class of work and rate. GerarEntrada and GerarSaida complete
 * the statements that ComandosPorData begins, leaving out cancelled documents. SomarPorObra then
 * passes them to the inherited SomarMovimento with a callback that opens the row for each line,
 * while the adding of amounts stays in the inherited code. PrepararCDS has to create the columns
 * that this callback fills.
 */
#include "nFisDPGerarBaseCalculoContrPrevid_U.h"
#include "nDMRegraBaseCalculo_U.h"

namespace nFisDPGerarBaseCalculoContrPrevid_U {

namespace {

/// A line, and the columns of the same names in its row. Entries have no work.
struct TMapMovSaida : TnMapa {
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(CODIGOCFOP);
    N_CAMPO(CODIGOPESSOA);
    N_CAMPO(NUMERONF);
    N_CAMPO(DATALCTOFIS);
    N_CAMPO(CODIGOOBRA);
    N_CAMPO(DESONERA);
    N_CAMPO(ALIQUOTA);
    N_CAMPO(CONTACTBEFD);
    N_CAMPO(CHAVELCTOFIS);

    // A null DESONERA gives 0, a zero gives 2 and another number gives 1; null must be tested
    // first, or a line without a work could not be told from a work that isn't relieved.
    int Classe() const { return DESONERA.IsNull() ? 0 : DESONERA.AsInteger() == 0 ? 2 : 1; }
};

}

// The cash-basis descendant also uses this text as its "group by", so it must stay a list of plain
// columns, without aliases or sums.
const char *const TnFisDPGerarBaseCalculoContrPrevid::ColunasDaSaida =
    "C.CHAVELCTOFISSAI, C.CODIGOESTAB, C.CODIGOCFOP, C.TIPOIMPOSTO, C.ALIQIMPOSTO, L.CODIGOPESSOA, L.NUMERONF, L.DATALCTOFIS, "
    "O.DESONERA, O.ALIQUOTA, O.CODIGOOBRA, O.CONTACTBEFD";
// Left joins keep the exits that have no work; their columns of O come back null, which Classe
// turns into 0.
const char *const TnFisDPGerarBaseCalculoContrPrevid::JuntarObra =
    " left join LCTOFISSAIOBRA LO on LO.CODIGOEMPRESA = C.CODIGOEMPRESA and LO.CHAVELCTOFISSAI = C.CHAVELCTOFISSAI"
    " left join OBRA O on O.CODIGOESCRIT = LO.CODIGOESCRIT and O.CODIGOOBRA = LO.CODIGOOBRA";

void TnFisDPGerarBaseCalculoContrPrevid::DataModuleCreate()
{
    TnFisDPGerarBaseCalculoPrincipal::DataModuleCreate();
    DeclararOpcao("pIgnorarVendaConsumidorFinal", "Ignorar Venda a Consumidor Final", false);
}

void TnFisDPGerarBaseCalculoContrPrevid::PrepararCDS()
{
    CriarSaida({{"ORIGEM", "Origem", ftString, 1},
                {"CHAVELCTOFIS", "Lançamento", ftLargeint},
                {"DESONERAOBRA", "Desoneração", ftInteger},
                {"CODIGOESTAB", "Filial", ftSmallint},
                {"CODIGOCFOP", "Natureza", ftInteger},
                {"NUMERONF", "Número", ftInteger},
                {"CODIGOPESSOA", "Pessoa", ftLargeint},
                {"DATALCTOFIS", "Data", ftDate},
                {"ALIQUOTA", "Alíquota", ftFloat},
                {"CODIGOOBRA", "Obra", ftInteger},
                {"CONTACTBEFD", "Conta EFD", ftString}},
               nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarFis);
}

void TnFisDPGerarBaseCalculoContrPrevid::GerarEntrada(int64_t empresa, TDateTime de, TDateTime ate)
{
    TnComandos comandos = ComandosPorData("ENT", true);
    comandos.Linhas =
        QString("select C.CHAVELCTOFISENT, C.CODIGOESTAB, C.CODIGOCFOP, C.TIPOIMPOSTO, L.CODIGOPESSOA, L.NUMERONF, L.DATALCTOFIS, ")
        + ValoresDaLinha + DoPeriodo("ENT", "CFOP", JuntarDocumento("ENT", true));
    // Here C is the document itself, so CANCELADA is tested directly and no join is needed.
    comandos.Documentos = "select C.CHAVELCTOFISENT, C.VLROUTRDESP, C.VLRPEDAGIO" + DoPeriodo("ENT", "") + " and C.CANCELADA = '0'";
    SomarPorObra("ENT", comandos, empresa, de, ate);
}

void TnFisDPGerarBaseCalculoContrPrevid::GerarSaida(int64_t empresa, TDateTime de, TDateTime ate)
{
    TnComandos comandos = ComandosPorData("SAI", true);
    comandos.Linhas =
        QString("select %1, %2").arg(ColunasDaSaida, ValoresDaLinha) + DoPeriodo("SAI", "CFOP", JuntarDocumento("SAI", true) + JuntarObra);
    comandos.Documentos =
        "select C.CHAVELCTOFISSAI, C.ACRESCIMOFINANCEIRO, C.VLROUTRDESP, C.VLRPEDAGIO" + DoPeriodo("SAI", "") + " and C.CANCELADA = '0'";
    SomarPorObra("SAI", comandos, empresa, de, ate);
}

void TnFisDPGerarBaseCalculoContrPrevid::SomarPorObra(const QString &lado, const TnComandos &comandos, int64_t empresa, TDateTime de,
                                                      TDateTime ate)
{
    // The fields of the index stand in the same order as the values that editar gives to
    // EditarLinha; change both together.
    nClientDataSet.SetIndexFieldNames("ORIGEM;CODIGOESTAB;CODIGOCFOP;CODIGOOBRA;DESONERAOBRA;ALIQUOTA");
    const Variant origem = lado == "ENT" ? "A" : "B";
    TMapMovSaida &base = nClientDataSet.PegarMapper<TMapMovSaida>();
    const auto editar = [&](TnClientDataSet &linhas) {
        const TMapMovSaida &linha = linhas.PegarMapper<TMapMovSaida>();
        // The rate becomes a fraction as part of the key: 2 gives 0.02.
        EditarLinha({origem, linha.CODIGOESTAB.AsInteger(), linha.CODIGOCFOP.AsInteger(), linha.CODIGOOBRA.AsInteger(), linha.Classe(),
                     linha.ALIQUOTA.AsFloat() / 100});
        // The key is read by position because its name differs by side, CHAVELCTOFISENT or
        // CHAVELCTOFISSAI; each statement of lines must therefore have it first.
        base.CHAVELCTOFIS = linhas.Fields(0).AsInteger();
        base.CODIGOPESSOA = linha.CODIGOPESSOA;
        base.NUMERONF = linha.NUMERONF;
        base.DATALCTOFIS = linha.DATALCTOFIS;
        // The statement of entries doesn't bring this column, so its presence is tested before it
        // is read.
        if (linha.CONTACTBEFD.Existe())
            base.CONTACTBEFD = linha.CONTACTBEFD.AsString();
        return true;
    };
    // With ComumContaComoISS false, a line of type 3 worth 100 adds 100 to vlrContabil and
    // vlrContICMS but nothing to vlrContISS.
    SomarMovimento(lado, comandos, empresa, de, ate, {.Editar = editar, .ComumContaComoISS = false});
}

N_CLASSE(TnFisDPGerarBaseCalculoContrPrevid);

}
