#include "nLogDebug.h"
#include "nOrvalo.h"
#include "nRelatorioDadosRFB.h"
#include "nUtil.h"
#include "nUtilInscr.h"
#include <QMap>

namespace nZovDPMontarHTML_U {

/// Reads the answer of the data service. The page shows its elements up to the first that failed; later ones overwrite
/// earlier ones.
class TnProcessamentoDadosOrvaloHtml {
public:
    TnProcessamentoDadosOrvaloHtml(const QString &json, TnRelatorioDadosRFB &pagina)
        : elementos(TnOrvaloUtils::LerElementos(json)), pagina(pagina)
    {}
    void SetarDadosPaginaHtml() const;
    TnDadosPessoaRFB SetarDadosRecord() const { return TnOrvaloUtils::LerDados(elementos); }
    const QJsonArray &Elementos() const { return elementos; }

private:
    std::vector<QJsonObject> Pessoas() const;
    QString Valor(const QString &membro, const QString &padrao = {}) const;
    void SetarValoresPrimarios() const;
    void SetarAtividades() const;

    const QJsonArray elementos;
    TnRelatorioDadosRFB &pagina;
};

std::vector<QJsonObject> TnProcessamentoDadosOrvaloHtml::Pessoas() const
{
    std::vector<QJsonObject> pessoas;
    for (const QJsonValue &elemento : elementos) {
        if (TnUtilJson::ExigirValorJson(elemento.toObject(), "Sucesso") != "true")
            break;
        pessoas.push_back(elemento["Pessoa"].toObject());
    }
    return pessoas;
}

QString TnProcessamentoDadosOrvaloHtml::Valor(const QString &membro, const QString &padrao) const
{
    QString valor = padrao;
    for (const QJsonObject &pessoa : Pessoas())
        if (pessoa.contains(membro))
            valor = TnUtilJson::GetValorJson(pessoa, membro);
    return valor;
}

void TnProcessamentoDadosOrvaloHtml::SetarValoresPrimarios() const
{
    static const QMap<QString, QString> situacoes{{"01", "NULA"}, {"02", "ATIVA"}, {"03", "SUSPENSA"}, {"04", "INAPTA"}, {"08", "BAIXADA"}};
    static const QMap<QString, QString> portes{{"00", "Não Informado"}, {"01", "ME"}, {"03", "EPP"}, {"05", "Demais"}};
    pagina.SetTexto("cnpj", FormatarInscrFederal(nifCNPJ, Valor("pessoa_cnpj")));
    for (const QString nome : {"tipo", "abertura", "nome", "complemento", "cep", "bairro", "municipio", "uf", "email", "telefone", "efr"})
        pagina.SetTexto(nome, Valor("pessoa_" + nome));
    for (const char *nome : {"data_situacao", "motivo_situacao", "situacao_especial", "data_situacao_especial"})
        pagina.SetTexto(nome, Valor(nome));
    pagina.SetTexto("fantasia", Valor("pessoa_nome_fantasia"));
    pagina.SetTexto("natureza_juridica", TnOrvaloUtils::GetNaturezaJuridica(Valor("pessoa_natureza_juridica")));
    pagina.SetTexto("logradouro", TemDados({}, Valor("pessoa_tipologradouro").trimmed(), " ") + Valor("pessoa_logradouro"));
    pagina.SetTexto("numero", Valor("pessoa_numero", "S/N"));
    pagina.SetTexto("situacao", situacoes.value(Valor("pessoa_situacao")));
    if (const QString porte = Valor("porte_empresa").trimmed(); portes.contains(porte))
        pagina.SetPorte(portes[porte]);
}

void TnProcessamentoDadosOrvaloHtml::SetarAtividades() const
{
    const auto descrever = [](const QString &codigo) {
        const QString formatado = TnOrvaloUtils::FormatarCodigoAtividade(codigo);
        return formatado.isEmpty() ? codigo : formatado + " - " + TnOrvaloUtils::GetDescricaoAtividadeFederal(codigo);
    };
    for (const QJsonObject &pessoa : Pessoas()) {
        pagina.SetTexto("atividade_principal", descrever(TnUtilJson::GetValorJson(pessoa, "pessoa_atividade_principal/code")));
        QStringList secundarias;
        for (const QJsonValue &atividade : TnUtilJson::GetArrayJson(pessoa, "AtividadesSecundarias"))
            secundarias << descrever(TnUtilJson::GetValorJson(atividade.toObject(), "code"));
        pagina.AddAtividadesSecundarias(secundarias);
    }
}

void TnProcessamentoDadosOrvaloHtml::SetarDadosPaginaHtml() const
{
    pagina.Atribuir("valores primários", [this] { SetarValoresPrimarios(); });
    pagina.Atribuir("atividade principal e secundária", [this] { SetarAtividades(); });
    pagina.SetEmissao();
}

class TnZovMontarHTML : public TnZovDPDadosRFB {
public:
    TnZovMontarHTML() : TnZovDPDadosRFB("Buscando dados do Orvalo") {}

protected:
    TnDadosPessoaRFB Consultar(const QString &cnpj, TnRelatorioDadosRFB &pagina) override
    {
        LogDebug("FInscricaoFederal " + cnpj);
        const TnProcessamentoDadosOrvaloHtml resposta(TnZovGetDadosOrvalo::GetJsonPessoa(cnpj), pagina);
        resposta.SetarDadosPaginaHtml();
        TnOrvaloUtils::ExigirEmpresa(resposta.Elementos(), cnpj);
        return resposta.SetarDadosRecord();
    }
};

N_CLASSE(TnZovMontarHTML);

}
