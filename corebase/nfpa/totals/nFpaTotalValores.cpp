/*
 * Reads columns for the rules from the rows the datasets stand on, and sums rules or columns over
 * a break and the breaks below it. ProcessarTotalQuebra starts a total, ProcessarQuebra goes down
 * the tree and narrows the people to each break, and SomarNaQuebra chooses the rows to walk. All
 * of them add to FValor, so one total has to end before the next begins. The walks move the same
 * datasets the listing is shown from, which is why positions are taken before them.
 */
#include "nFpaDPListarFpaTotal_U.h"
#include "nFpaOCalculoINSSReceita_U.h"
#include "nFpaSFuncoes_U.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nUtil.h"
#include <QScopedValueRollback>

using namespace nFpaTabelas;
using namespace nFpaTipos;

// What the rules read of the current rows, and their sums over a break.
namespace nFpaDPListarFpaTotal_U {

using P = TnFpaDPListarFpaTotal;

// Finds the dataset that stands for the table, builds the table's primary key from its current row
// and reads the column by that key. A table that isn't listed, or belongs to another kind of
// person than FTipoPessoa, gives an empty Variant and no error.
Variant P::PegarValorCampo(const QString &tabela, const QString &campo, bool total)
{
    // The tables whose row a dataset stands for: its fields have their keys.
    struct TnFonte {
        TnClientDataSet &Dados;
        // Seven is what the employees' list needs; shorter lists end in null pointers, which the
        // search skips.
        std::array<TnDataTable *, 7> Tabelas;
    };
    // FTipoPessoa is the index, so the order must be that of TnTipoPessoa. Just one of the three
    // goes into the search, as ESTAB, for example, stands in all of them and the first match wins.
    const TnFonte pessoas[] = {{cdsFunc, {FUNCCONTRATO, TIPOCONTRATO, ORGANOGRAMA, ESTAB, FUNCSALARIO, CARGO, ESCALADataTabela}},
                               {cdsTerc, {TERCEIRO, TIPOCONTRATO, ESTAB, CARGO}},
                               {cdsOutEmp, {OUTRAEMPRESA, ORGANOGRAMA, ESTAB}}};
    const TnFonte fontes[] = {pessoas[FTipoPessoa],
                              {total ? cdsCETotal : cdsCE, {EVENTO}},
                              {cdsResc, {RESCISAO, CAUSADEMISSAO}},
                              {cdsPeriodoAquis, {PERIODOAQUIS}},
                              {cdsProvFer, {PROVISAOFERIAS}},
                              {cdsProv13, {PROVISAO13}},
                              {cdsAfast, {AFASTAMENTO, SITUACAO}},
                              {cdsReciboFerias, {RECIBOFERIAS}},
                              {cdsTercPgto, {TERCEIROPGTO}},
                              {cdsOutEmpPgto, {OUTRAEMPPGTO}},
                              {cdsIC, {IMPOSTOCALCULO}},
                              {cdsDebitoGPS, {DEBITOGPS}},
                              {cdsDebitoSindical, {DEBITOSINDICAL}}};
    for (const TnFonte &fonte : fontes)
        for (TnDataTable *registro : fonte.Tabelas) {
            if (!registro || registro->Name.compare(tabela, Qt::CaseInsensitive) != 0)
                continue;
            VariantList chave;
            // The values must come in the order of the primary key. The company is taken from the
            // object, not from the row, and the start date of a salary has the name DATASALARIO in
            // the employees' rows.
            for (const QString &coluna : registro->PrimaryKey())
                if (coluna == "CODIGOEMPRESA")
                    chave.push_back(CodigoEmpresa);
                else
                    chave.push_back(fonte.Dados[registro == FUNCSALARIO && coluna == "DATAINICIAL" ? "DATASALARIO" : coluna].AsVariant());
            return Ler(*registro, chave, campo);
        }
    return {};
}

double P::Totalizar(TnClientDataSet &linhas, int indice)
{
    double soma = 0;
    LerCada(linhas, [&] { soma += Passa() ? linhas.Fields(indice).AsFloat() : 0; });
    return soma;
}

// Each period's provision is found through the current rows, so the loop has to move
// cdsPeriodoAquis itself. Two periods and two columns add four values.
double P::TotalizarProvisaoFerias(const QStringList &colunas)
{
    if (cdsPeriodoAquis.IsEmpty())
        return 0;
    const TnPosicoes posicoes(*this);
    double soma = 0;
    for (cdsPeriodoAquis.First(); !cdsPeriodoAquis.Eof(); cdsPeriodoAquis.Next())
        for (const QString &coluna : colunas)
            soma += PegarValorCampo("PROVISAOFERIAS", coluna).AsFloat();
    return soma;
}

/// Whether the cause of the contract's termination has an FGTS guide of its own.
bool P::ProcessarCausaDemissao() { return Inteiro("CAUSADEMISSAO", "EMITEGRFC") == 1; }

bool P::CalcularComoSefip(int regra)
{
    const Variant contrato = cdsCE["CodigoFuncContr"].AsVariant();
    // Without a termination in CurRescisoes, the cause alone decides. With one, the contract's
    // events decide for rules 112, 128 and 129, and other rules answer true.
    if (!CurRescisoes || !CurRescisoes->FindKey({contrato}))
        return !ProcessarCausaDemissao();
    // Searches the clone, so that cdsCE keeps the row the caller is on.
    const auto tem = [&](const char *estrutura) { return cdsCEClone.FindKey({contrato, estrutura}); };
    if (regra == 112)
        return tem("98.01.02") || tem("98.01.16");
    return (regra != 128 && regra != 129) || tem("98.01.05") || tem("98.01.06");
}

double P::CalcularPorOpcaoEmpresa(int64_t outEmp, double valor)
{
    // The calculator is made on first use and kept. Its inputs are set again on each call, before
    // Configurar, since the other company may change from one payment to the next.
    if (!FCalcINSSReceita)
        FCalcINSSReceita = std::make_unique<nFpaOCalculoINSSReceita_U::TnFpaOCalculoINSSReceita>();
    FCalcINSSReceita->CodigoEmpresa = CodigoEmpresa;
    FCalcINSSReceita->SetCompet(Compet);
    FCalcINSSReceita->CodigoOutEmp = outEmp;
    FCalcINSSReceita->Configurar();
    return FCalcINSSReceita->CalcPorOpcaoEmpresa(valor);
}

// ---- totals of a break

void P::ProcessarTotalQuebra(TnProcessarTipo tipo)
{
    // The positions and the buffer flag are put under guards before anything moves, and the flag
    // gets its old value back even if a rule throws. FValor and FContados are cleared here and not
    // in the recursion, which would lose what the breaks above had added.
    const TnPosicoes posicoes(*this);
    const QScopedValueRollback semBuffer(FIgnorarBuffer, true);
    FValor = 0;
    FContados.clear();
    ProcessarQuebra(cdsQuebra["IDQuebra"].AsInteger(), tipo);
}

void P::ProcessarQuebra(int64_t quebra, TnProcessarTipo tipo)
{
    // The ranges hold for one break at a time and the calls for the children replace them, so a
    // break's own rows are summed before going down. The children are asked for by number because
    // cdsQuebra moves on meanwhile.
    cdsQuebra.FindKey({quebra});
    for (TnClientDataSet *pessoas : {&cdsQuebraFunc, &cdsQuebraTerc, &cdsQuebraOutEmp})
        pessoas->SetRange({quebra});
    SomarNaQuebra(tipo);
    for (const int64_t filha : Filhas(quebra))
        ProcessarQuebra(filha, tipo);
}

/// Third parties and other companies have rows only where the listing shows them.
void P::SomarNaQuebra(TnProcessarTipo tipo)
{
    const auto regra = [this] { SomarRegra(); };
    switch (tipo) {
    case nptFuncionario: return ParaCadaQuePassa(cdsQuebraFunc, regra);
    case nptTerceiro: return ParaCadaQuePassa(cdsQuebraTerc, regra);
    case nptOutraEmpresa: return ParaCadaQuePassa(cdsQuebraOutEmp, regra);
    case nptGPS: return LerCada(cdsDebitoGPS, regra);
    case nptFuncionarioQTD: // a contract that is shared out stands in several breaks
        // insert() tells whether the contract is new to FContados, and true adds 1: a contract in
        // two breaks under the same total counts once.
        return ParaCadaQuePassa(cdsQuebraFunc, [this] { FValor += FContados.insert(cdsQuebraFunc["CodigoFuncContr"].AsInteger()).second; });
    case nptPagamento: return ParaCadaPagamento(regra);
    case nptBaseOnerada:
        return ParaCadaPagamento([this] {
            const int64_t outEmp = PegarValorCampo("TERCEIROPGTO", "CODIGOOUTEMP").AsInteger();
            FValor += CalcularPorOpcaoEmpresa(outEmp, PegarTercPgotServValorBaseGPS());
        });
    case nptImpostoCalculo: return ProcessarTotalQuebraIC();
    // The field's index is looked up once, before the rows are walked.
    case nptSituacao: FValor += Totalizar(cdsCESituacao, cdsCESituacao["Valor"].Index()); return;
    case nptDebitoSindical:
        return LerCada(cdsDebitoSindical,
                       [this] { FValor += Passa() ? VarToFloatDef(PegarValorCampo("DEBITOSINDICAL", FCampoValor)) : 0; });
    case nptFuncionarioValorDeducaoIRRF:
        if (!cdsQuebraFunc.IsEmpty())
            FValor = nFpaSFuncoes_U::GetDeducaoPorDependenteIRRF(DataPgtoFolha);
        return;
    // Adds nothing here; ProcessarTotalQuebraFuncSituacaoQtde takes the head count from
    // cdsSituacao.
    case nptSituacaoQtde: return;
    }
}

void P::SomarRegra()
{
    // The rule is worked out completely before FValor is read for the addition.
    const double valor = FMathParser.Execute(FRegraExecutar);
    FValor += valor;
}

void P::ParaCadaQuePassa(TnClientDataSet &pessoas, const std::function<void()> &acao)
{
    for (pessoas.First(); !pessoas.Eof(); pessoas.Next())
        if (Passa())
            acao();
}

// Passa() is asked for each payment and not for each person, so one third party may have some
// payments counted and others left out.
void P::ParaCadaPagamento(const std::function<void()> &acao)
{
    for (cdsQuebraTerc.First(); !cdsQuebraTerc.Eof(); cdsQuebraTerc.Next())
        LerCada(cdsTercPgto, [&] {
            if (Passa())
                acao();
        });
}

void P::ProcessarTotalQuebraIC()
{
    for (cdsQuebraFunc.First(); !cdsQuebraFunc.Eof(); cdsQuebraFunc.Next())
        LerCada(cdsIC, [this] {
            // The second test is optional; a null FComparaMetodoAux leaves the decision to
            // Passa(). A tax column without a value adds 0.
            if (Passa() && (!FComparaMetodoAux || (this->*FComparaMetodoAux)()))
                FValor += VarToFloatDef(PegarValorCampo("IMPOSTOCALCULO", FCampoValor));
        });
}

// Replaces FValor instead of adding to it and doesn't walk the breaks.
void P::ProcessarTotalQuebraFuncSituacaoQtde() { FValor = Totalizar(cdsSituacao, cdsSituacao["QtdeFunc"].Index()); }

}
