#include "nFisSfuncoesSimples_U.h"
#include "nCampoNaTela.h"
#include "nDMCampos.h"
#include "nDateUtil.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisSfuncoes_U {
namespace {

int64_t ContarProfissionais(int64_t empresa, const QString &estado, TDateTime dia)
{
    if (estado == "DF")
        return PegarQtdRegistro("FUNCPESSOA F join FUNCCONTRATO C on C.CODIGOFUNCPESSOA = F.CODIGOFUNCPESSOA",
                                "C.CODIGOEMPRESA = :EMPRESA and C.DATAADM <= :DIA and (C.DATADEM >= :DIA or C.DATADEM is null) and "
                                "F.NUMEROREGIST is not null and F.NUMEROREGIST <> ''",
                                {empresa, dia});
    return PegarQtdRegistro(
        "SOCIO", "CODIGOEMPRESA = :EMPRESA and DATAINICIOSOCIO <= :DIA and (DATAFIMSOCIO > :DIA or DATAFIMSOCIO is null)", {empresa, dia});
}

}

std::unique_ptr<InGeradorLabelsPercentuaisSimplesNacional> TnGeradorLabelsPercentuaisSimplesNacional::New(double total)
{
    return std::make_unique<TnGeradorLabelsPercentuaisSimplesNacional>(total);
}

void TnGeradorLabelsPercentuaisSimplesNacional::Gerar(const std::vector<const TField *> &campos) const
{
    for (const TField *campo : campos)
        AddPercent(*campo);
}

void TnGeradorLabelsPercentuaisSimplesNacional::AddPercent(const TField &campo) const
{
    if (const TnDMCampos *modulo = ModuloDoCampo(campo); modulo && modulo->Form())
        modulo->Form()->Anotar(campo.FieldName, FormatFloat("0.0000", CalcularPercentual(campo.AsFloat())) + "%");
}

double TnGeradorLabelsPercentuaisSimplesNacional::CalcularPercentual(double valor) const
{
    return RoundValor(Dividir(valor * 100, FValorTotal), 4);
}

TDetalheValorDARM GerarDetalheValorDARM(int64_t empresa, int64_t estab, TDateTime data)
{
    constexpr const char *QualquerAtividade = "%    - /"; // the empty mask of a code
    const Variant lugar = PegarValorCampo("ESTAB", "SIGLAESTADO, CODIGOMUNIC, CODIGOATIVFEDERAL",
                                          "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab});
    const TDateTime fim = EndOfTheMonth(data).Data();
    const int64_t profissionais = ContarProfissionais(empresa, lugar[0].AsString(), fim);
    for (const QString &atividade : {Trim(lugar[2].AsString()), QString(QualquerAtividade)}) {
        const auto valores = ExecutarSQL(
            "select VALORPORPROFISSIONAL from TABELAUNIPROFISSIONALNOVA where DATAVIGENCIA < :FIM and SIGLAESTADO = :ESTADO and CODIGOMUNIC = "
            ":MUNICIPIO and :TOTAL between QUANTINICIALPROFISSIONAIS and QUANTFINALPROFISSIONAIS and trim(trailing from CODIGOATIVFEDERAL) like "
                + ValorParaSQL(atividade) + " order by DATAVIGENCIA desc",
            {fim, lugar[0], lugar[1], profissionais});
        if (!valores->IsEmpty())
            return {profissionais, RoundValor(valores->Fields(0).AsFloat() * double(profissionais))};
    }
    return {profissionais, 0};
}

}
