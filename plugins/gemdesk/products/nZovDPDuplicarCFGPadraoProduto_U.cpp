#include "nDMPowerParam.h"
#include "nConfirma.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilCFGPadraoProduto_U.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"

namespace nZovDPDuplicarCFGPadraoProduto_U {

/// Gives other companies one company's product standards, but for their accounts.
class TnZovDPDuplicarCFGPadraoProduto : public TnDMPowerParam {
public:
    void DataModuleCreate() override;
    void ValidarDado() override;
    void Executar() override;

private:
    struct TnContagem {
        int Inseridos = 0, Existentes = 0;
    };
    std::unique_ptr<TnClientDataSet> LerOrigem() const;
    TnContagem Copiar(TnClientDataSet &origem, int64_t empresa, const QString &mascara) const;
    bool Alterar() const { return Param("pAlterarExistentes").AsBoolean(); }
};

static const QStringList Copiadas{"DACON",           "DACONTIPORECEITA",   "DACONCODIGOESPEC", "DACONALIQPISENT", "DACONALIQCOFINSENT",
                                  "DACONALIQPISSAI", "DACONALIQCOFINSSAI", "CSTENTRADA",       "CSTSAIDA",        "TIPOCREDITO",
                                  "TIPODEBITO",      "CODIGOEXNCM"};

void TnZovDPDuplicarCFGPadraoProduto::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    MsgTreeExibir = true;
    PegarDefinicao("pClassifProduto").OnFiltrarLink = [this](const TField &, QString &condicao) {
        if (const int64_t empresa = Param("pCodigoEmpresaOrigem").AsInteger())
            Add(condicao, QString("t_t.CODIGOEMPRESA = %1").arg(empresa), " and ");
    };
}

void TnZovDPDuplicarCFGPadraoProduto::ValidarDado()
{
    TnDMPowerParam::ValidarDado();
    if (!ConfirmaSemVolta("Você está prestes a duplicar as configurações padrões entre as empresas. Lembre-se que não há como desfazer as "
                          "alterações sem um Backup do banco de dados. Deseja realmente continuar?"))
        throw Exception("Cancelado pelo Usuário");
}

std::unique_ptr<TnClientDataSet> TnZovDPDuplicarCFGPadraoProduto::LerOrigem() const
{
    QString ncm = Trim(Param("pClassifProduto").AsString());
    // One code stands for all that begin with it.
    const QString filtro = ncm.contains(u';') || ncm.contains("..") ? FilterInterval("CODIGONCM", ncm, true, ntiTexto)
                                                                    : " and CODIGONCM starting with " + ValorParaSQL(ncm.remove(u'\''));
    return ExecutarSQL("select CODIGONCM, SEQ, " + Copiadas.join(", ") + " from CFGPADRAOPRODUTO where CODIGOEMPRESA = :EMPRESA"
                           + (ncm.isEmpty() ? QString() : filtro) + " order by CODIGONCM, SEQ",
                       {Param("pCodigoEmpresaOrigem").AsInteger()});
}

TnZovDPDuplicarCFGPadraoProduto::TnContagem TnZovDPDuplicarCFGPadraoProduto::Copiar(TnClientDataSet &origem, int64_t empresa,
                                                                                    const QString &mascara) const
{
    // A company has one standard for an NCM and its extension, whatever its number.
    const QString doNcm = "CODIGOEMPRESA = :EMPRESA and CODIGONCM = :NCM", daChave = doNcm + " and SEQ = :SEQ";
    QStringList atribuicoes;
    for (const QString &coluna : Copiadas)
        atribuicoes << coluna + " = :" + coluna;
    TnContagem contagem;
    TnTransacao transacao;
    for (origem.First(); !origem.Eof(); origem.Next()) {
        // A code of a higher level, "0101.21", stays one.
        const QString ncm = origem["CODIGONCM"].AsString();
        const bool igual = mascara.isEmpty() || empresa == Param("pCodigoEmpresaOrigem").AsInteger();
        VariantList chave{empresa, igual ? ncm : FormatarClassificacao(mascara, LimparStrToInteger(ncm))};
        const Variant existente = PegarValorCampo("CFGPADRAOPRODUTO", "min(SEQ)", doNcm + " and coalesce(CODIGOEXNCM, 0) = :EX",
                                                  {chave[0], chave[1], origem["CODIGOEXNCM"].AsInteger()});
        int64_t seq = existente.IsNull() ? origem["SEQ"].AsInteger() : existente.AsInteger();
        if (existente.IsNull() && PegarTemRegistro("CFGPADRAOPRODUTO", daChave, {chave[0], chave[1], seq}))
            seq = PegarValorCampo("CFGPADRAOPRODUTO", "max(SEQ)", doNcm, chave).AsInteger() + 1;
        chave.push_back(seq);
        VariantList valores;
        for (const QString &coluna : Copiadas)
            valores.push_back(origem[coluna].AsVariant());
        valores.insert(valores.end(), chave.begin(), chave.end());
        if (existente.IsNull()) {
            contagem.Inseridos += InsertRegistro("CFGPADRAOPRODUTO", Copiadas.join(", ") + ", CODIGOEMPRESA, CODIGONCM, SEQ", valores);
            continue;
        }
        ++contagem.Existentes;
        if (Alterar())
            ExecutarSQLDireto("update CFGPADRAOPRODUTO set " + atribuicoes.join(", ") + " where " + daChave, valores);
    }
    transacao.Commit();
    return contagem;
}

void TnZovDPDuplicarCFGPadraoProduto::Executar()
{
    TnDMPowerParam::Executar();
    const auto origem = LerOrigem();
    const auto destinos = ExecutarSQL("select E.CODIGOEMPRESA, E.NOMEEMPRESA, CE.MASCCLASSIFFISCALPROD from EMPRESA E "
                                      "join CFGEMPRESAGEM CE on CE.CODIGOEMPRESA = E.CODIGOEMPRESA where "
                                      + FilterInterval("E.CODIGOEMPRESA", Param("pCodigoEmpresaDestino").AsString()) + " order by 1");
    for (TnClientDataSet &destino = *destinos; !destino.Eof(); destino.Next()) {
        const QString empresa = "Empresa: " + destino["CODIGOEMPRESA"].AsString() + " - " + destino["NOMEEMPRESA"].AsString();
        try {
            const TnContagem contagem = Copiar(*origem, destino["CODIGOEMPRESA"].AsInteger(), destino["MASCCLASSIFFISCALPROD"].AsString());
            TnTreeNode &resumo = MsgTree(ntMsgConfirmacao, empresa);
            resumo.Add(ntMsgConfirmacao, QString("Inseridos: %1").arg(contagem.Inseridos));
            resumo.Add(ntMsgConfirmacao, QString(Alterar() ? "Alterados: %1" : "Não Alterados: %1").arg(contagem.Existentes));
        } catch (const Exception &erro) {
            MsgTree(ntMsgErro, empresa).Add(ntMsgErro, erro.Message());
        }
    }
    nUtilCFGPadraoProduto_U::ControleCFGPadraoProduto().Refresh();
    MsgTree(ntMsgConfirmacao, "Concluído");
}

N_CLASSE(TnZovDPDuplicarCFGPadraoProduto);

}
