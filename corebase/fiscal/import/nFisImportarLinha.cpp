#include "nFisImportarLinha.h"
#include "nFisImportarMapas.h"

namespace nFisDPImportarLctoFis_U {

using enum TnRegraCampo;

static bool Procurar(TnClientDataSet &dados, const QString &colunas, const VariantList &chave)
{
    if (!dados.Active())
        return false;
    if (dados.IndexFieldNames() != colunas)
        dados.SetIndexFieldNames(colunas);
    return dados.FindKey(chave);
}

TnLinhaImportada::TnLinhaImportada(TnClientDataSet &dados, const QString &colunas, const VariantList &chave)
    : Nova(!Procurar(dados, colunas, chave)), dados(dados), edicao(dados, Nova ? TnEdicao::Nova : TnEdicao::Atual)
{
    if (Nova)
        for (size_t i = 0; const QString &coluna : colunas.split(u';'))
            dados[coluna] = chave[i++];
}

void TnLinhaImportada::Gravar(const QString &coluna, const Variant &valor)
{
    if (valor.Kind() == Variant::Texto && valor.AsString().isEmpty())
        dados[coluna].Clear();
    else
        dados[coluna] = valor;
}

void TnLinhaImportada::Gravar(std::initializer_list<std::pair<const char *, Variant>> valores)
{
    for (const auto &[coluna, valor] : valores)
        Gravar(coluna, valor);
}

void TnLinhaImportada::Somar(const QString &coluna, double valor)
{
    TField &campo = dados[coluna];
    campo = campo.AsFloat() + valor;
}

bool TnLinhaImportada::Vale(TnRegraCampo regra, const Variant &valor) const
{
    switch (regra) {
    case Fora: return false;
    case SeNova:
    case SeNovaOuZera: return Nova;
    case SeHouver: return valor.Kind() == Variant::Texto ? !valor.AsString().isEmpty() : valor.AsFloat() != 0;
    case Junto: return anteriorValeu;
    case SePositivo: return valor.AsFloat() > 0;
    case DeEntrada: return Movimento == tmEntrada;
    case DeSaida: return Movimento == tmSaida;
    default: return true;
    }
}

void TnLinhaImportada::Aplicar(const TnDestino &destino, const Variant &valor)
{
    const auto &[coluna, regra] = destino;
    anteriorValeu = Vale(regra, valor);
    if (!anteriorValeu)
        return;
    if (Cancelada && (regra == Zera || regra == SomaOuZera || regra == SeNovaOuZera))
        Gravar(coluna, 0);
    else if (regra == Soma || regra == SomaOuZera)
        Somar(coluna, valor.AsFloat());
    else if (regra == SimNao && valor.AsString().isEmpty())
        Gravar(coluna, "0");
    else
        Gravar(coluna, valor);
}

void TnLinhaImportada::Carimbar()
{
    Gravar({{"CODIGOUSUARIO", nDMConexao.CodigoUsuario}, {"DATAHORALCTOFIS", Now()}, {"ORIGEMDADO", OrigemImportado}});
}

TnOutraOrdem::TnOutraOrdem(TnClientDataSet &dados, const QString &ordem) : dados(dados), anterior(dados.IndexFieldNames())
{
    if (ordem != anterior)
        dados.SetIndexFieldNames(ordem);
}

TnOutraOrdem::~TnOutraOrdem()
{
    if (dados.Active()) {
        dados.Cancel();
        dados.CancelRange();
    }
    if (dados.IndexFieldNames() != anterior)
        dados.SetIndexFieldNames(anterior);
}

std::vector<TnClientDataSet::TBookmark> Marcas(TnClientDataSet &dados)
{
    std::vector<TnClientDataSet::TBookmark> marcas;
    if (dados.Active())
        for (dados.First(); !dados.Eof(); dados.Next())
            marcas.push_back(dados.GetBookmark());
    return marcas;
}

void ParaCadaLinha(TnClientDataSet &dados, const QString &colunas, const VariantList &valores, const std::function<void()> &acao)
{
    if (!TemLinhas(dados))
        return;
    const TnOutraOrdem ordem(dados, colunas);
    dados.SetRange(valores);
    for (const auto marca : Marcas(dados))
        if (dados.GotoBookmark(marca))
            acao();
}

VariantList ValoresDe(const TnClientDataSet &dados, const QString &colunas)
{
    VariantList valores;
    for (const QString &coluna : colunas.split(u';'))
        valores.push_back(dados[coluna].AsVariant());
    return valores;
}

QJsonObject LinhaParaJson(const TnMapa &mapa, const TnCampoMapa &umCampo)
{
    QJsonObject json;
    for (const QString &nome : mapa.Colunas().split(", ")) {
        const TField *campo = umCampo->DataSet().FindField(nome);
        const Variant valor = campo ? campo->AsVariant() : Variant();
        json[nome] = valor.IsNull() ? QJsonValue() : valor.IsNumeric() ? QJsonValue(valor.AsFloat()) : QJsonValue(valor.AsString());
    }
    return json;
}

}
