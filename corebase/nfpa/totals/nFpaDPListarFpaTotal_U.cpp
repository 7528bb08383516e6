/*
 * Runs the payroll totals, from the typed parameters to datasets filled by break. ValidarDado
 * turns the parameters into SQL conditions and a list of level fields, then empties the datasets;
 * Executar opens the sources, adds the root break and lets contracts, payments, guides and union
 * debits add their rows. FNivelQuebra holds the levels in force and changes between the contracts
 * and the rest. Masters and details are linked only when the run ends.
 */
#include "nFpaDPListarFpaTotal_U.h"
#include "nDialogos.h"
#include "nFpaOCalculoINSSReceita_U.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QScopeGuard>

using namespace nFpaTabelas;

namespace nFpaDPListarFpaTotal_U {

// The constructor and the destructor both walk this list, so a table added here is created and
// destroyed alike; GPS, for instance, becomes CreateGPS() and DestroyGPS().
#define REGISTROS \
    (EMPRESA, EVENTO, CFGEMPRESAFPA, ESTAB, TipoLogradouro, FUNCLOCAL, FUNCSALARIO, FUNCSALARIOPROF, FUNCCARGO, CARGO, FUNCESCALA, \
     EscalaDataTable, ORGANOGRAMA, TIPOCONTRATO, RESCISAO, CAUSADEMISSAO, PERIODOAQUIS, PROVISAOFERIAS, PROVISAO13, AFASTAMENTO, SITUACAO, \
     RECIBOFERIAS, TERCEIRO, TERCEIROPGTO, TERCEIROPGTOSERVICO, OUTRAEMPRESA, OUTRAEMPPGTO, IMPOSTOCALCULO, DEBITOGPS, DEBITOSINDICAL, \
     GPS, SindConvencao, FUNCCONTRATO, FUNCPESSOA)
#define CRIAR(registro) Create##registro();
#define DESTRUIR(registro) Destroy##registro();

TnFpaDPListarFpaTotal::TnFpaDPListarFpaTotal() { N_PARA_CADA(CRIAR, REGISTROS); }
TnFpaDPListarFpaTotal::~TnFpaDPListarFpaTotal() { N_PARA_CADA(DESTRUIR, REGISTROS); }

void TnFpaDPListarFpaTotal::DataModuleCreate()
{
    TnDMPowerParamInterno::DataModuleCreate();
    FMathParser.Owner = this;
    FMathParser.RegisterUserFunction("fpa", fpaValorRegra);
    CriarDataSet();
}

void TnFpaDPListarFpaTotal::npqPowerParamConfigurarFieldDef(TnpqParamItem item)
{
    if (item.Alias() != "pCodigoTipoContrato")
        return;
    auto &escolhas = item.Campo.Definicao.NomesValores;
    // The choices are read afresh at each call; without the clearing they would pile up.
    escolhas.clear();
    for (const auto tipos = ExecutarSQL("select CODIGOTIPOCONTR, DESCRTIPOCONTR from TIPOCONTRATO order by 1"); !tipos->Eof();
         tipos->Next())
        escolhas.emplace_back(tipos->Fields(1).AsString(), tipos->Fields(0).AsString());
}

void TnFpaDPListarFpaTotal::DepoisConfigurar(TnFormulario &form)
{
    MsgTreeExibir = true;
    TnDMPowerParamInterno::DepoisConfigurar(form);
    form.Arvore = {.CampoMestre = "IDQuebra", .CampoDetalhe = "IDQuebraPai", .CampoItem = "Descr"};
}

void TnFpaDPListarFpaTotal::SetCodigoTipoCalc(int64_t tipo)
{
    CodigoTipoCalc = tipo;
    SetTipoGps(tipo);
}

void TnFpaDPListarFpaTotal::ValidarDado()
{
    TnDMPowerParamInterno::ValidarDado();
    CodigoEmpresa = Param("pCodigoEmpresa").AsInteger();
    Compet = Param("pCompet").AsDate();
    SetCodigoTipoCalc(Param("pCodigoTipoCalc").AsInteger());
    SepararProvDesc = Param("pSepararProvDesc").AsBoolean();
    OrdernarFunc = Param("pOrdenarFunc").AsInteger();
    OrdernarEvento = Param("pOrdenarEvento").AsInteger();

    const auto filtro = [this](const char *parametro, const char *coluna, TnTipoInclusao tipo = ntiNumero) {
        try {
            return FilterInterval(coluna, Trim(Param(parametro).AsString()), true, tipo);
        } catch (const EConvertError &erro) {
            // The conversion error doesn't say which parameter was mistyped, so it is thrown again
            // with the parameter's name.
            throw EnParam(parametro, erro.Message());
        }
    };
    FFiltroEmpresa = QString("CODIGOEMPRESA = %1").arg(CodigoEmpresa);
    FFiltroEstab = filtro("pCodigoEstab", "CODIGOESTAB");
    FFiltroFunc = filtro("pCodigoFuncContr", "CodigoFuncContr");
    FFiltroTerc = filtro("pCodigoTerc", "CODIGOTERC");
    FFiltroOutEmp = filtro("pCodigoOutEmp", "CODIGOOUTEMP");
    FFiltroClassifOrgan = filtro("pClassifOrgan", "ClassifOrgan", ntiTexto);
    FFiltroCodigoTipoContr = filtro("pCodigoTipoContrato", "CodigoTipoContr", ntiTexto);
    FFiltroCodigoProfTipoAula = filtro("pCodigoProfTipoAula", "CodigoProfTipoAula");

    const QString exibir = Param("pExibir").AsString().toUpper();
    ExibirFunc = exibir.contains("FUNC");
    ExibirTerc = exibir.contains("TERC");
    ExibirOutEmp = exibir.contains("OUTEMP");
    // Choosing nothing, or a text with none of the three words, means all three groups.
    if (!ExibirFunc && !ExibirTerc && !ExibirOutEmp)
        ExibirFunc = ExibirTerc = ExibirOutEmp = true;

    MontarNiveis();
    // Empties the rows of an earlier run and takes off the master links, so that the next run
    // fills free datasets.
    CriarDataSet();
}

void TnFpaDPListarFpaTotal::MontarNiveis()
{
    Quebra = Param("pQuebra").AsInteger();
    NivelOrgan = Param("pNivel").AsInteger();
    static const QStringList campos{"", "CodigoEstab", "CodigoEstab", "CodigoOutEmp", "CodigoLocalCtb", "CodigoEstab;CodigoProfTipoAula"};
    // The number of the break counts from 1, the list from 0; a number outside the list leaves
    // FieldsQuebra as it was. Break 3 with NivelOrgan 2 ends as
    // "CodigoEstab;ClassifOrgan[1];ClassifOrgan[2]".
    FieldsQuebra = campos.value(Quebra - 1, FieldsQuebra);
    if (Quebra == ntqOrganograma) {
        if (NivelOrgan <= 0)
            FieldsQuebra += ";ClassifOrgan";
        for (int64_t nivel = 1; nivel <= NivelOrgan; ++nivel)
            FieldsQuebra += QString(";ClassifOrgan[%1]").arg(nivel);
    }

    // The detail applies to breaks 1 to 3 only. ValidarDado must have read OrdernarFunc by now,
    // because it picks the employee's field: break 2 ordered by name gives the levels CodigoEstab,
    // NomeFunc and CodigoProfTipoAula.
    DetalharTipoAula = Param("pDetalharTipoAula").AsInteger() != 0 && (Quebra < ntqRateio || Quebra > ntqTipoAula);
    FieldsQuebraProf = FieldsQuebra;
    static const QStringList porEmpregado{"CodigoFuncContr;CodigoProfTipoAula", "NomeFunc;CodigoProfTipoAula",
                                          "Chapeira;CodigoProfTipoAula"};
    constexpr int Sintetico = 2;
    if (DetalharTipoAula)
        Add(FieldsQuebraProf, Param("pTipoRel").AsInteger() == Sintetico ? "CodigoProfTipoAula" : porEmpregado.value(OrdernarFunc - 1),
            ";");
    FNivelQuebra = SepararNomes(FieldsQuebraProf);
}

void TnFpaDPListarFpaTotal::CarregarParametros()
{
    FCodigoEstab = Trim(Param("pCodigoEstab").AsString());
    FCodigoOutEmp = Trim(Param("pCodigoOutEmp").AsString());
    CodigoPerCalculo = Param("pCodigoPerCalculo").AsInteger();
}

void TnFpaDPListarFpaTotal::Executar()
{
    TnDMPowerParamInterno::Executar();
    FContaSituacao.clear();
    FTipoSituacaoQuebra.clear();
    FCalcINSSReceita.reset();
    GerenteAviso.LimparTodosOsAvisos();
    Progresso().SetEhCircular(true);
    Progresso().MostrarSimples();
    Progresso().MostrarTexto("Abrindo cursores...");

    cdsQuebra.DisableControls();
    // Runs on an exception too, so the cursors are released and the controls enabled again
    // whatever happens. The levels return to those with the class-type detail, which the run
    // replaces halfway.
    const auto terminar = qScopeGuard([this] {
        LiberarCursores();
        FNivelQuebra = SepararNomes(FieldsQuebraProf);
        LigarDetalhes(OrdernarFunc, OrdernarEvento);
        cdsQuebra.EnableControls();
    });
    CarregarParametros();
    CarregarPeriodoCalculo();
    CarregaEmpOptaSimples();
    ProcessarRescisoes();
    CarregarConfiguracaoEmpresa();
    CarregaCursores();

    const QString nome = Ler(*EMPRESA, {CodigoEmpresa}, "NOMEEMPRESA").AsString();
    // The root has level 0 and no parent, and must exist before any other break is hung below it.
    // Company 1 named Aurora reads "0001 - Aurora".
    cdsQuebra.AppendRecord({Raiz, FormatFloat("0000", double(CodigoEmpresa)) + " - " + nome, {}, 0, CodigoEmpresa});
    ProcessarContratos();

    FNivelQuebra = SepararNomes(FieldsQuebra); // only employees have class types
    ProcessarTerceiroPgto();
    ProcessarOutEmpPgto();
    ProcessarGPS();
    ProcessarSindical();
    // One row in cdsQuebra is the root alone. Without a form no dialog is opened.
    if (Form() && cdsQuebra.RecordCount() <= 1 && cdsFunc.IsEmpty() && cdsTerc.IsEmpty() && cdsOutEmp.IsEmpty())
        nShowMessage("Não há folha calculada para este filtro, ou nada foi escolhido em \"Exibir\".");
}

N_CLASSE(TnFpaDPListarFpaTotal);

}
