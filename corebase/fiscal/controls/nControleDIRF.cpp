/*
 * Decides whether a beneficiary's record stays out of the annual declaration. The constructor
 * reads the year's third parties, directors, companies with withheld tax and limits into memory.
 * PularRegistro then classifies the beneficiary and PodeExibir applies the option for that kind.
 * The options start at zero, which shows nobody, so they must be set before the first record is
 * tested. PularRegistroSemRetido is a separate test, by tax code.
 */
#include "nControleDIRF.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nControleDIRF {
namespace {

// Compared with >=, so 6000.00 is still under the limit and 6000.01 reaches it.
constexpr double LimiteTerceiros = 6000.01;

std::set<int64_t> Codigos(const QString &sql, const VariantList &valores = {})
{
    std::set<int64_t> codigos;
    for (const auto linhas = ExecutarSQL(sql, valores); !linhas->Eof(); linhas->Next())
        codigos.insert(linhas->Fields(0).AsInteger());
    return codigos;
}

}

TnControleDIRF::TnControleDIRF(const QString &empresas, int64_t codigoGrupoProc, TDateTime ano)
    : inicio(EncodeDate(YearOf(ano), 1, 1)), fim(EncodeDate(YearOf(ano), 12, 31))
{
    // The condition names the alias F, so every query that receives it must give that alias to the
    // table with the company. The group is joined with "or": a company enters by either route.
    QString condicao = FilterInterval("F.CODIGOEMPRESA", empresas);
    if (codigoGrupoProc > 0)
        Add(condicao,
            QString("F.CODIGOEMPRESA in (select GE.CODIGOEMPRESAPROC from GRUPOEMPRESA GE where GE.CODIGOGRUPOPROC = %1)")
                .arg(codigoGrupoProc),
            " or ");
    // The brackets keep that "or" from undoing the conditions that stand before it in each query.
    CarregarCursores(TemDados(" and (", condicao, ")"));

    const Variant limites =
        PegarValorCampo("RENDIMENTOANUAL", "LIMITETRIBUTAVEL, LIMITEISENTOTRIBEXCLUSIVA", "ANO between :INICIO and :FIM", {inicio, fim});
    // A missing limit can't pass as zero: any income from zero up would then reach it, and the
    // options by limit would show everyone.
    if (limites[0].IsNull() || limites[1].IsNull())
        throw Exception("Os valores para o rendimento do ano selecionado não estão cadastrados!");
    valorLimite = limites[0].AsFloat();
    valorLimiteIsento = limites[1].AsFloat();
}

void TnControleDIRF::CarregarCursores(const QString &dasEmpresas)
{
    // The filter is appended as " and (...)", so each text must already end inside a where clause.
    // Column 0 is the company and column 1 the beneficiary's registration; the set drops repeats.
    const auto ler = [&](const QString &sql, const VariantList &valores) {
        TnBeneficiarios lidos;
        for (const auto linhas = ExecutarSQL(sql + dasEmpresas, valores); !linhas->Eof(); linhas->Next())
            lidos.emplace(linhas->Fields(0).AsInteger(), linhas->Fields(1).AsString());
        return lidos;
    };
    const QString doAno = "select F.CODIGOEMPRESA, F.INSCRFEDERALBENEF from DIRFREG2 F where F.ANOBASE between :INICIO and :FIM";
    terceiros = ler(doAno + " and F.TIPOINFORME <> 3", {inicio, fim});
    terceirosOutros = ler(doAno + " and F.TIPOINFORME = 1", {inicio, fim});
    // Only the latest admission up to the year's end counts for each person in a company. Someone
    // admitted under type 04 in 2019 and again under 01 in 2022 is not a director here for 2023.
    diretores = ler("select F.CODIGOEMPRESA, F.CPFFUNC from FUNCIONARIO F join TIPOCONTRATO C on F.CODIGOTIPOCONTR = C.CODIGOTIPOCONTR "
                    "where F.DATAADM = (select max(FF.DATAADM) from FUNCIONARIO FF where FF.CODIGOEMPRESA = F.CODIGOEMPRESA "
                    "and FF.CPFFUNC = F.CPFFUNC and FF.DATAADM <= :FIM) and C.TIPOCONTR in ('04', '08', '4', '8')",
                    {fim});
    empresasComIR = Codigos(
        "select distinct F.CODIGOEMPRESA from DIRFREG2DET F where F.VALORRETIDO > 0 and F.ANOBASE between :INICIO and :FIM" + dasEmpresas,
        {inicio, fim});
}

bool TnControleDIRF::VerificarSeDiretor(int64_t empresa, const QString &cpf) const
{
    const QString doSocio = "S.CODIGOEMPRESA = :EMPRESA and S.INSCRFEDERAL = :CPF and ";
    if (PegarTemRegistro("INFORMERENDIMENTOOUTREND I join SOCIO S on S.CODIGOEMPRESA = I.CODIGOEMPRESA and S.CODIGOSOCIO = I.CODIGOSOCIO",
                         doSocio + "I.DATAPGTO between :INICIO and :FIM", {empresa, cpf, inicio, fim}))
        return true;
    // Tests whether the partnership overlaps the year: one that ended on 05/01/2023 still counts
    // for 2023, and one without an end date is still open. The dates are passed end first, as the
    // placeholders stand.
    return PegarTemRegistro("SOCIO S", doSocio + "S.DATAINICIOSOCIO <= :FIM and (S.DATAFIMSOCIO is null or S.DATAFIMSOCIO >= :INICIO)",
                            {empresa, cpf, fim, inicio})
        && PegarTemRegistro("FUNCIONARIO F join TIPOCONTRATO T on T.CODIGOTIPOCONTR = F.CODIGOTIPOCONTR",
                            "F.CPFFUNC = :CPF and T.TIPOCONTR = '08'", {cpf});
}

tnTipoBenef TnControleDIRF::Classificar(int64_t empresa, int tipoInscr, const QString &inscrFederalBenef) const
{
    const std::pair beneficiario{empresa, inscrFederalBenef};
    // Comes first, so a legal entity found among the third parties still falls under the option
    // for other companies.
    if (tipoInscr == 2)
        return ttbOutEmp;
    // A single statement of type 1 in the year is enough to take someone out of the third parties.
    if (terceiros.contains(beneficiario) && !terceirosOutros.contains(beneficiario))
        return ttbTerceiro;
    // The set in memory is tried first; the queries of VerificarSeDiretor run only for those not
    // in it.
    return diretores.contains(beneficiario) || VerificarSeDiretor(empresa, inscrFederalBenef) ? ttbDiretor : ttbFuncionario;
}

bool TnControleDIRF::PodeExibir(tnTipoBenef tipo, int64_t empresa, double valorRendimento, double valorRetido, double valorMontante) const
{
    // The kind is the index, so this order must follow the values of tnTipoBenef.
    const int opcao = std::array{OpDiretor, OpFuncionario, OpTerceiro, OpOutEmp}[tipo];
    const double limite = tipo == ttbTerceiro || opcao == 7 ? LimiteTerceiros : valorLimite;
    // One of the three is enough. A third party with nothing withheld and exempt income under its
    // limit is relevant at 6500.00 but not at 5000.00.
    const bool relevante = valorRetido > 0 || RoundValor(valorMontante) >= valorLimiteIsento || RoundValor(valorRendimento) >= limite;
    switch (opcao) {
    case 1: return true;
    case 2: return valorRetido > 0;
    case 3: return valorRetido == 0;
    case 4: return empresasComIR.contains(empresa);
    case 5:
    case 7: return empresasComIR.contains(empresa) && relevante;
    // Unlike 5 and 7, this doesn't ask that the company has withheld tax from someone.
    case 6: return relevante;
    default: return false;
    }
}

bool TnControleDIRF::PularRegistro(int64_t empresa, int tipoInscr, const QString &inscrFederalBenef, double valorRendimento,
                                   double valorRetido, double valorMontanteFunc) const
{
    return !PodeExibir(Classificar(empresa, tipoInscr, inscrFederalBenef), empresa, valorRendimento, valorRetido, valorMontanteFunc);
}

bool TnControleDIRF::PularRegistroSemRetido(int64_t codigoRetencao, double valorRetido)
{
    // Read on the first call and kept. The optional tells "not read yet" from "read and empty", so
    // an empty result isn't queried again.
    if (!impostos)
        impostos = Codigos("select distinct CODIGOIMPOSTO from IMPOSTO where CODIGOGRUPOIMPOSTO in ('1.11', '1.12')");
    return IgnorarSemRetido && valorRetido == 0 && impostos->contains(codigoRetencao);
}

}
