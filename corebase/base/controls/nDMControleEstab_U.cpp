#include "nDMControleEstab_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace nDMControleEstab_U {
namespace {

void Criar(TnClientDataSet &cds, std::vector<TFieldDef> campos)
{
    cds.LimparCampos();
    cds.FieldDefs = std::move(campos);
    cds.nLogChanges = false;
    cds.CreateDataSet();
}

}

TnDMControleEstab::TnDMControleEstab()
{
    DeclararConfig({});
    Criar(cdsClassifGrupo, {{"ClassifGrupo", ftString}});
    Criar(cdsRateio, {{"CodigoEmpresa", ftInteger}, {"ContaCtb", ftLargeint}, {"CodigoCentroCusto", ftLargeint}, {"Percentual", ftFloat}});
}

void TnDMControleEstab::DeclararConfig(const std::vector<TFieldDef> &opcoes)
{
    std::vector<TFieldDef> campos = {{"CodigoEmpresa", ftInteger}, {"CodigoEstab", ftInteger}};
    for (const TFieldDef &opcao : opcoes)
        if (std::ranges::none_of(campos, [&](const TFieldDef &campo) { return !campo.Name.compare(opcao.Name, Qt::CaseInsensitive); }))
            campos.push_back(opcao);
    Criar(cdsConfig, campos);
    cdsConfig.SetIndexFieldNames("CodigoEmpresa;CodigoEstab");
}

Variant TnDMControleEstab::AsVariant(int64_t empresa, int64_t estab, const QString &opcao)
{
    const TField &campo = cdsConfig[opcao];
    return ProcurarEstab(empresa, estab) ? campo.AsVariant() : Variant();
}

bool TnDMControleEstab::NoExercicio(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    return de.Data() >= AsDate(empresa, estab, "DataInicialExerc") && ate.Data() <= AsDate(empresa, estab, "DataFinalExerc");
}

bool TnDMControleEstab::ProcurarEstab(int64_t empresa, int64_t estab)
{
    if (std::exchange(desatualizado, false))
        LimparConfig();
    if (!cdsConfig.FindKey({empresa, estab})) {
        try {
            CarregarEstab(empresa, estab);
        } catch (...) {
            AtualizarEstab(empresa, estab); // half a row must not answer the next question
            throw;
        }
        if (!cdsConfig.FindKey({empresa, estab})) {
            CarregarCentrosCusto(0);
            return false;
        }
    }
    const TField *centros = cdsConfig.FindField("UsaCentroCusto");
    CarregarCentrosCusto(centros && centros->AsBoolean() ? empresa : 0);
    return true;
}

bool TnDMControleEstab::CarregarEstab(int64_t empresa, int64_t estab)
{
    AtualizarEstab(empresa, estab);
    return false;
}

void TnDMControleEstab::AtualizarEstab(int64_t empresa, int64_t estab)
{
    cdsConfig.Cancel();
    if (cdsConfig.FindKey({empresa, estab}))
        cdsConfig.Delete();
    LimparConfigCtb(empresa);
}

void TnDMControleEstab::LimparConfigCtb(int64_t empresa)
{
    if (empresa == empresaDosCentros)
        CarregarCentrosCusto(0);
}

void TnDMControleEstab::LimparConfig()
{
    cdsConfig.EmptyDataSet();
    CarregarCentrosCusto(0);
}

void TnDMControleEstab::TabelaGravada(const QString &tabela)
{
    desatualizado |=
        EhTabela(tabela, {"CFG", "ESTAB", "PLESPECCENCUS", "RATCENTROCUSTO"}) || (tabela == "PLANOESPEC" && empresaDosCentros != 0);
}

// ---- cost centres

void TnDMControleEstab::CarregarCentrosCusto(int64_t empresa)
{
    if (empresa == empresaDosCentros)
        return;
    empresaDosCentros = 0;
    cdsClassifGrupo.EmptyDataSet();
    cdsRateio.EmptyDataSet();
    if (empresa == 0)
        return;
    CopyDataCDS(*ExecutarSQL("select P.CLASSIFCONTA CLASSIFGRUPO from PLESPECCENCUS PL "
                             "join PLANOESPEC P on P.CODIGOEMPRESA = PL.CODIGOEMPRESA and P.CONTACTB = PL.CONTACTB "
                             "where PL.CODIGOEMPRESA = :EMPRESA",
                             {empresa}),
                cdsClassifGrupo);
    CopyDataCDS(*ExecutarSQL("select CODIGOEMPRESA, CONTACTB, CODIGOCENTROCUSTO, PERCRATEIO PERCENTUAL from RATCENTROCUSTO "
                             "where CODIGOEMPRESA = :EMPRESA order by CONTACTB, CODIGOCENTROCUSTO",
                             {empresa}),
                cdsRateio);
    cdsRateio.First();
    empresaDosCentros = empresa;
}

bool TnDMControleEstab::UsaGerencial(int64_t empresa, int64_t estab)
{
    if (!ProcurarEstab(empresa, estab))
        return false;
    const TField *gerencial = cdsConfig.FindField("ContabilizaGer");
    return empresaDosCentros != 0 && (!gerencial || gerencial->AsBoolean());
}

bool TnDMControleEstab::LancaGerencial(const QString &classificacao)
{
    for (cdsClassifGrupo.First(); !cdsClassifGrupo.Eof(); cdsClassifGrupo.Next())
        if (PertenceAoGrupo(classificacao, cdsClassifGrupo.Fields(0).AsString()))
            return true;
    return false;
}

// ---- for the modules' own loading

std::unique_ptr<TnClientDataSet> TnDMControleEstab::Ler(const QString &sql, int64_t empresa, int64_t estab) const
{
    VariantList valores;
    for (const QString &nome : ConverterSQL(sql, nDMConexao.PegarTipoCon()).Parametros)
        valores.push_back(nome.endsWith("ESTAB", Qt::CaseInsensitive) ? estab : empresa);
    return ExecutarSQL(sql, valores);
}

void TnDMControleEstab::Copiar(const TnClientDataSet &origem)
{
    for (int i = 0; i < origem.FieldCount(); ++i)
        if (TField *campo = cdsConfig.FindField(origem.Fields(i).FieldName); campo && !origem.Fields(i).IsNull())
            *campo = origem.Fields(i);
}

bool TnDMControleEstab::IncluirConfig(int64_t empresa, int64_t estab, const QString &sql)
{
    const auto linha = Ler(sql, empresa, estab);
    if (linha->IsEmpty())
        return false;
    TnEdicao edicao(cdsConfig, TnEdicao::Nova);
    Copiar(*linha);
    cdsConfig["CodigoEmpresa"] = empresa;
    cdsConfig["CodigoEstab"] = estab;
    edicao.Post();
    return true;
}

bool TnDMControleEstab::CompletarConfig(const QString &sql)
{
    const auto linha = Ler(sql, cdsConfig["CodigoEmpresa"].AsInteger(), cdsConfig["CodigoEstab"].AsInteger());
    if (linha->IsEmpty())
        return false;
    TnEdicao edicao(cdsConfig);
    Copiar(*linha);
    edicao.Post();
    return true;
}

void TnDMControleEstab::SetConfig(const QString &opcao, const Variant &valor)
{
    TnEdicao edicao(cdsConfig);
    cdsConfig[opcao] = valor;
    edicao.Post();
}

}
