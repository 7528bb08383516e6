#include "nPatServicosDesmembramento.h"
#include "nInsertPat.h"
#include "nPatServicos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nInsertPat;
using namespace nPatInterfaces;
using namespace nPatServicos;

namespace nPatServicosDesmembramento::TnPatServicosDesmembramento {
namespace {

constexpr TnTipoAlocacao Tipos[] = {ntaContaContabil, ntaCentroCusto, ntaLocalFisico};
using TnCursor = std::unique_ptr<TnClientDataSet>;

/// A line, and the asset that it becomes.
struct TnParte {
    int64_t Quantidade;
    std::array<int64_t, 3> Alocacao; ///< by kind
    QString Descricao;
    bool Ultima;
    int64_t Codigo = 0;
    double Valor = 0, EncargoAcumulado = 0;

    bool Tem(TnTipoAlocacao tipo) const { return tipo == ntaContaContabil || Alocacao[tipo] != 0; }
};

TnInsertPat &GravadorDeAlocacao(TnTipoAlocacao tipo)
{
    return tipo == ntaContaContabil ? InsertPatBemContaContabil(nlV85)
        : tipo == ntaCentroCusto    ? InsertPatBemCentroCusto()
                                    : InsertPatBemLocalFisico();
}

TnInsertPat &GravadorDeEncargo(TnTipoAlocacao tipo)
{
    return std::array{InsertPatEncContaContabil, InsertPatEncCentroCusto, InsertPatEncLocalFisico}[tipo](nlV85);
}

/// Begins a row with some columns of another one; all others are empty.
TnInsertPat &Copia(TnInsertPat &gravador, const TnClientDataSet &origem, std::initializer_list<const char *> colunas)
{
    gravador.Limpar();
    gravador.ControlaChavePrimaria = true;
    for (const char *coluna : colunas)
        gravador[coluna] = origem[coluna].AsVariant();
    return gravador;
}

/// Holds all rows of the source, which is deleted before its parts are written.
class TnDesmembramento {
public:
    explicit TnDesmembramento(int64_t codigoBem);
    void Validar(const std::vector<TnParte> &partes) const;
    void GravarAlteracoes(std::vector<TnParte> &partes);
    TDateTime DataValidaParaRecalculo() const;

private:
    TnCursor Ler(const QString &tabela, const QString &ordem, const char *colunas = "P.*") const;
    const TField &Bem(const char *coluna) const { return (*bem)[coluna]; }
    const TnClientDataSet &Referencia(const TnParte &parte, TnTipoAlocacao tipo) const;
    double Proporcao(const TnParte &parte, const TField &total) const
    {
        return RoundValor(Dividir(total.AsFloat() * parte.Valor, Bem("VALOR").AsFloat()));
    }

    void CriarNovoBem(TnParte &parte, int64_t adicao);
    void CriarAlocacao(const TnParte &parte, TnTipoAlocacao tipo);
    void CriarConfiguracoes(TnParte &parte);
    void CriarCFGDacon(const TnParte &parte);
    void InserirCreditosDacon(const TnParte &parte);
    void InserirDocumentosFiscaisNoBem(const TnParte &parte);
    void DistribuirEncargos(const TnParte &parte, TnTipoAlocacao tipo);
    void InserirHistorico(const TnParte &parte);

    const int64_t codigo;
    TnCursor bem, dacon, creditos, configuracoes, documentos, historico;
    std::array<TnCursor, 3> alocacoes;
    std::array<TnCursor, 3> encargos; ///< VALOR is what the parts have left of VALORORIGINAL
};

TnCursor TnDesmembramento::Ler(const QString &tabela, const QString &ordem, const char *colunas) const
{
    return ExecutarSQL(QString("select %1 from %2 P where P.CODIGOBEM = :pCODIGOBEM order by %3").arg(colunas, tabela, ordem), {codigo});
}

TnDesmembramento::TnDesmembramento(int64_t codigoBem)
    : codigo(codigoBem), bem(Ler("PATBEM", "CODIGOBEM")), dacon(Ler("PATCFGDACON", "CODIGOBEM")),
      creditos(Ler("PATCREDITODACON", "PERIODO")), configuracoes(Ler("PATCFGBEM", "CODIGOCFGBEM")),
      documentos(Ler("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL")), historico(Ler("PATHISTORICOCONVERSAO", "CODIGOHISTORICOCONVERSAO"))
{
    for (const TnTipoAlocacao tipo : Tipos) {
        const QString nome = NomeDoTipo(tipo);
        alocacoes[tipo] = Ler("PATBEM" + nome, "CODIGOBEM" + nome);
        encargos[tipo] = Ler("PATENC" + nome, "DATAINICIAL, CODIGOENC" + nome, "P.*, P.VALOR VALORORIGINAL");
    }
}

/// The source's allocation from which the part takes its establishment, its start and its share. Of the accounts it is the first.
const TnClientDataSet &TnDesmembramento::Referencia(const TnParte &parte, TnTipoAlocacao tipo) const
{
    TnClientDataSet &linhas = *alocacoes[tipo];
    if (tipo != ntaContaContabil && !linhas.Locate(CampoAlocacao(tipo), parte.Alocacao[tipo]))
        throw Exception(QString("O bem %1 não está alocado no %2 %3!")
                            .arg(codigo)
                            .arg(tipo == ntaCentroCusto ? "centro de custo" : "local físico")
                            .arg(parte.Alocacao[tipo]));
    return linhas;
}

void TnDesmembramento::Validar(const std::vector<TnParte> &partes) const
{
    const auto exigir = [&](bool condicao, const char *motivo) {
        if (!condicao)
            throw Exception(QString("O bem %1 não pode ser desmembrado: %2!").arg(codigo).arg(motivo));
    };
    exigir(!bem->IsEmpty(), "ele não existe");
    exigir(!partes.empty(), "nenhum novo bem foi informado");
    exigir(Bem("QUANTIDADE").AsFloat() != 0, "a sua quantidade é 0");
    exigir(!alocacoes[ntaContaContabil]->IsEmpty(), "ele não está alocado em nenhuma conta contábil");
    // These rows would go with the source, and its parts would be in use with all of its first value.
    exigir(!TnPatServicos::PossuiMovimentoAposData(codigo, {}), "ele possui baixas ou transferências");
    exigir(!TnPatServicos::BemAglutinado(codigo) && !TnPatServicos::BemOriginadoAglutinacao(codigo), "ele faz parte de uma aglutinação");
    for (const TnParte &parte : partes)
        for (const TnTipoAlocacao tipo : Tipos)
            if (parte.Tem(tipo))
                exigir(Referencia(parte, tipo)["QUANTIDADE"].AsFloat() != 0, "a quantidade de uma alocação é 0");
}

void TnDesmembramento::GravarAlteracoes(std::vector<TnParte> &partes)
{
    const double unitario = Bem("VALOR").AsFloat() / Bem("QUANTIDADE").AsFloat();
    double resta = Bem("VALOR").AsFloat();
    int64_t adicao = Bem("ADICAO").AsInteger();
    if (LimpaRegistro("PATBEM", "CODIGOBEM = :BEM", {codigo}) == 0)
        throw Exception(QString("O bem %1 foi excluído por outro usuário!").arg(codigo));
    for (TnParte &parte : partes) {
        parte.Valor = parte.Ultima ? resta : RoundValor(double(parte.Quantidade) * unitario);
        resta = RoundValor(resta - parte.Valor);
        CriarNovoBem(parte, adicao++);
        CriarConfiguracoes(parte);
        CriarCFGDacon(parte);
        InserirCreditosDacon(parte);
        InserirDocumentosFiscaisNoBem(parte);
        for (const TnTipoAlocacao tipo : Tipos)
            if (parte.Tem(tipo)) {
                CriarAlocacao(parte, tipo);
                DistribuirEncargos(parte, tipo);
            }
        InserirHistorico(parte);
    }
}

void TnDesmembramento::CriarNovoBem(TnParte &parte, int64_t adicao)
{
    TnInsertPat &novo = Copia(InsertPatBem(), *bem,
                              {"CODIGOEMPRESA", "NUMEROBEM", "DATAAQUISICAO", "DATAINCORPORACAO", "TIPOPATRIMONIO", "DATAGARANTIA",
                               "NUMEROCHAPEIRA", "DATAFINALDEPRFISCAL", "DATAFINALDEPRSOCIETARIA", "DATASITUACAO"});
    novo.Set({{"ADICAO", adicao}, {"QUANTIDADE", parte.Quantidade}, {"VALOR", parte.Valor}, {"DESCRISAO", parte.Descricao}}).ExecSQL();
    parte.Codigo = novo["CODIGOBEM"].AsInteger();
}

void TnDesmembramento::CriarAlocacao(const TnParte &parte, TnTipoAlocacao tipo)
{
    TnInsertPat &nova = Copia(GravadorDeAlocacao(tipo), Referencia(parte, tipo), {"CODIGOESTAB", "DATAINICIAL"});
    nova[CampoAlocacao(tipo)] = parte.Alocacao[tipo];
    nova.Set({{"CODIGOBEM", parte.Codigo},
              {"CODIGOEMPRESA", Bem("CODIGOEMPRESA").AsVariant()},
              {"QUANTIDADE", parte.Quantidade},
              {"VALOR", parte.Valor}});
    nova.ExecSQL();
}

void TnDesmembramento::CriarConfiguracoes(TnParte &parte)
{
    const TnClientDataSet &origem = *configuracoes;
    configuracoes->ForEach([&] {
        const double acumulado = Proporcao(parte, origem["ENCARGOACUMULADO"]);
        Copia(InsertPatCFGBem(nlV85), origem, {"DATAINICIAL", "TIPODEPRECIACAO", "TIPOCONFIGURACAO"})
            .Set({{"CODIGOBEM", parte.Codigo},
                  {"PERCENTUALENCARGO", origem["PERCENTUALENCARGO"].AsFloat()},
                  {"ENCARGOACUMULADO", acumulado}})
            .ExecSQL();
        if (acumulado != 0)
            parte.EncargoAcumulado = acumulado;
    });
}

void TnDesmembramento::CriarCFGDacon(const TnParte &parte)
{
    if (dacon->IsEmpty())
        return;
    const TnClientDataSet &origem = *dacon;
    QString colunas = "CODIGOBEM, DATAINICIAL, DATAFINAL, BASECALCULO";
    VariantList valores{parte.Codigo, origem["DATAINICIAL"].AsVariant(), origem["DATAFINAL"].AsVariant(),
                        Proporcao(parte, origem["BASECALCULO"])};
    for (const char *coluna :
         {"TIPODACONCREDITO", "IDENTIFICACAOBEM", "ORIGEMBEM", "UTILIZACAOBEM", "CDSITUATRIBUTCOFINS", "CDSITUATRIBUTPIS"}) {
        Add(colunas, coluna, ", ");
        valores.push_back(origem[coluna].AsInteger());
    }
    InsertRegistro("PATCFGDACON", colunas, valores);
}

void TnDesmembramento::InserirCreditosDacon(const TnParte &parte)
{
    const TnClientDataSet &c = *creditos;
    creditos->ForEach([&] {
        InsertRegistro(
            "PATCREDITODACON",
            "CODIGOBEM, CODIGOESTAB, PARCELA, PERIODO, QUOTAMENSAL, VALORPIS, VALORCOFINS, CDSITUATRIBUTPIS, CDSITUATRIBUTCOFINS",
            {parte.Codigo, Referencia(parte, ntaContaContabil)["CODIGOESTAB"].AsVariant(), c["PARCELA"].AsVariant(),
             c["PERIODO"].AsVariant(), Proporcao(parte, c["QUOTAMENSAL"]), Proporcao(parte, c["VALORPIS"]),
             Proporcao(parte, c["VALORCOFINS"]), c["CDSITUATRIBUTPIS"].AsVariant(), c["CDSITUATRIBUTCOFINS"].AsVariant()});
    });
}

void TnDesmembramento::InserirDocumentosFiscaisNoBem(const TnParte &parte)
{
    documentos->ForEach([&] {
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGOBEM, CODIGODOCUMENTOFISCAL, TIPODOCUMENTO",
                       {parte.Codigo, (*documentos)["CODIGODOCUMENTOFISCAL"].AsVariant(), (*documentos)["TIPODOCUMENTO"].AsVariant()});
    });
}

void TnDesmembramento::DistribuirEncargos(const TnParte &parte, TnTipoAlocacao tipo)
{
    const TnClientDataSet &referencia = Referencia(parte, tipo);
    const double percentual = double(parte.Quantidade) * 100 / referencia["QUANTIDADE"].AsFloat();
    const QString coluna = CampoAlocacao(tipo);
    TnClientDataSet &encargo = *encargos[tipo];
    encargo.ForEach([&] {
        if (encargo[coluna].AsInteger() != parte.Alocacao[tipo])
            return;
        const double resta = encargo["VALOR"].AsFloat();
        double valor = parte.Ultima ? resta : RoundValor(encargo["VALORORIGINAL"].AsFloat() * percentual / 100);
        if (tipo == ntaCentroCusto && encargo["TIPOENCARGO"].AsInteger() == nteSaldoInicial)
            valor = parte.EncargoAcumulado;

        TnInsertPat &novo =
            Copia(GravadorDeEncargo(tipo), encargo, {"DATAINICIAL", "DATAFINAL", "TIPOENCARGO", "TIPODEPRECIACAO", "TIPOCONFIGURACAO"});
        novo[coluna] = parte.Alocacao[tipo];
        novo.Set({{"CODIGOBEM", parte.Codigo},
                  {"CODIGOEMPRESA", Bem("CODIGOEMPRESA").AsVariant()},
                  {"CODIGOESTAB", referencia["CODIGOESTAB"].AsVariant()},
                  {"VALOR", valor}});
        novo.ExecSQL();

        TnEdicao edicao(encargo);
        encargo["VALOR"] = RoundValor(resta - valor);
        edicao.Post();
    });
}

void TnDesmembramento::InserirHistorico(const TnParte &parte)
{
    const TnClientDataSet &h = *historico;
    if (!h.IsEmpty())
        InsertRegistro("PATHISTORICOCONVERSAO",
                       "CODIGOHISTORICOCONVERSAO, CODIGOEMPRESA, CODIGOESTAB, CODIGOPATRIMONIOOBJCTB, CODIGOBEM, USUARIO, DATA",
                       {PegarProximaSequence("GEN_CODIGOHISTORICOCONVERSAO"), h["CODIGOEMPRESA"].AsVariant(), h["CODIGOESTAB"].AsVariant(),
                        h["CODIGOPATRIMONIOOBJCTB"].AsVariant(), parte.Codigo, h["USUARIO"].AsVariant(), h["DATA"].AsVariant()});
}

/// The later one of the months posted here and in the old tables: nothing posted may be made again.
TDateTime TnDesmembramento::DataValidaParaRecalculo() const
{
    const Variant empresa = Bem("CODIGOEMPRESA").AsVariant(), estab = (*alocacoes[ntaContaContabil])["CODIGOESTAB"].AsVariant();
    return std::max(PegarValorCampo("PATPERIODOCONTABILIZADO", "max(DATAFINAL)", "CODIGOEMPRESA = ? and CODIGOESTAB = ?", {empresa, estab})
                        .AsDateTime(),
                    PegarValorCampo("PERIODOAPURADOPAT", "max(DATAFINAL)", "CODIGOEMPRESA = ?", {empresa}).AsDateTime());
}

}

void DesmembrarBemsAutomaticamente(int64_t codigoBem, TnClientDataSet &linhas)
{
    linhas.CheckBrowseMode();
    std::vector<TnParte> partes;
    linhas.ForEach([&] {
        partes.push_back({linhas["Quantidade"].AsInteger(),
                          {linhas["ContaContabil"].AsInteger(), linhas["CentroCusto"].AsInteger(), linhas["LocalFisico"].AsInteger()},
                          linhas["Descrisao"].AsString(),
                          linhas.RecNo() == linhas.RecordCount()});
    });

    TnTransacao transacao;
    TnDesmembramento desmembramento(codigoBem);
    desmembramento.Validar(partes);
    desmembramento.GravarAlteracoes(partes);
    const TDateTime contabilizado = desmembramento.DataValidaParaRecalculo().Data();
    auto parte = partes.begin();
    linhas.ForEach([&] {
        TnEdicao edicao(linhas);
        linhas["NovoCodigo"] = parte++->Codigo;
        linhas["DataUltimoEnc"] = contabilizado;
        edicao.Post();
    });
    transacao.Commit();
}

}
