#include "nDateUtil.h"
#include "nOrvalo.h"
#include "nPrograma.h"
#include "nRelatorioDadosRFB.h"
#include "nUtil.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include "vIreServiceDadosRFB_U.h"

namespace nZovDPPegarDadosRFBWebService_U {

/// Reads the answer of the CNPJ service.
class TnProcessamentoDadosRFBHtml {
public:
    TnProcessamentoDadosRFBHtml(const QString &json, TnRelatorioDadosRFB &pagina) : empresa(TnUtilJson::LerObjeto(json)), pagina(pagina) {}
    void SetarDadosPaginaHtml() const;
    TnDadosPessoaRFB SetarDadosRecord() const;

private:
    QString Texto(const char *membro) const { return TnUtilJson::ExigirValorJson(empresa, membro); }
    QJsonObject AtividadePrincipal() const { return TnUtilJson::GetArrayJson(empresa, "atividade_principal").at(0).toObject(); }
    static QString Atividade(const QJsonObject &atividade)
    {
        return TnUtilJson::ExigirValorJson(atividade, "code") + " - " + TnUtilJson::ExigirValorJson(atividade, "text");
    }

    const QJsonObject empresa;
    TnRelatorioDadosRFB &pagina;
};

void TnProcessamentoDadosRFBHtml::SetarDadosPaginaHtml() const
{
    pagina.SetPorte(TnUtilJson::GetValorJson(empresa, "porte"));
    pagina.Atribuir("valores primários", [&] {
        for (const char *membro : {"status",
                                   "cnpj",
                                   "tipo",
                                   "abertura",
                                   "nome",
                                   "fantasia",
                                   "natureza_juridica",
                                   "logradouro",
                                   "numero",
                                   "complemento",
                                   "cep",
                                   "bairro",
                                   "municipio",
                                   "uf",
                                   "email",
                                   "telefone",
                                   "efr",
                                   "situacao",
                                   "data_situacao",
                                   "motivo_situacao",
                                   "situacao_especial",
                                   "data_situacao_especial"})
            pagina.SetTexto(membro, Texto(membro));
    });
    pagina.Atribuir("atividade principal", [&] { pagina.SetTexto("atividade_principal", Atividade(AtividadePrincipal())); });
    pagina.Atribuir("atividades secundárias", [&] {
        for (const QJsonValue &atividade : TnUtilJson::GetArrayJson(empresa, "atividades_secundarias"))
            pagina.AddAtividadesSecundarias({Atividade(atividade.toObject())});
    });
    pagina.SetEmissao();
}

TnDadosPessoaRFB TnProcessamentoDadosRFBHtml::SetarDadosRecord() const
{
    TnDadosPessoaRFB dados;
    dados.RazaoSocial = Texto("nome");
    dados.NomeFantasia = Texto("fantasia");
    if (PegarProduto() == 2)
        return dados;
    dados.SiglaEstado = Texto("uf");
    dados.Municipio = Texto("municipio");
    dados.CodigoMunic = CODIGOMUNICPegar(dados.SiglaEstado, dados.Municipio);
    const TnEnder endereco = FmtEnder(Texto("logradouro") + ", 0"); // the number comes apart
    const TnLogradouro tipo = TipoLogradouroPorSigla(endereco.Tipo);
    dados.CodigoTipoLograd = tipo.Codigo;
    dados.DescrTipoLograd = tipo.Descricao;
    dados.Endereco = endereco.Logradouro;
    dados.Numero = Texto("numero").toInt();
    dados.Complemento = Texto("complemento");
    dados.Bairro = Texto("bairro");
    dados.CEP = Texto("cep");
    dados.Email = Texto("email");
    dados.DataAbertura = StrToDateDef(Texto("abertura"));
    dados.CodigoAtivFederal =
        FormatarConteudoMascara(TnUtilJson::GetValorJson(AtividadePrincipal(), "code").remove(u'.').remove(u'-'), "0000-0/00");
    const QString natureza = Texto("natureza_juridica").section(u' ', 0, 0).remove(u'-'); // "206-2 - Limitada"
    if (!TnOrvaloUtils::GetNaturezaJuridica(natureza).isEmpty())
        dados.NaturezaJuridica = natureza;
    return dados;
}

class TnZovDPPegarDadosRFBWebService : public TnZovDPDadosRFB {
public:
    TnZovDPPegarDadosRFBWebService() : TnZovDPDadosRFB("Busca de dados Receita Federal") {}

protected:
    TnDadosPessoaRFB Consultar(const QString &cnpj, TnRelatorioDadosRFB &pagina) override
    {
        const TnProcessamentoDadosRFBHtml resposta(
            vIreServiceDadosRFB_U::TnWebServiceDadosRFB().ConsultarDadosRFB(LimparStrToAlphaNumeric(cnpj, "0").toUpper()), pagina);
        resposta.SetarDadosPaginaHtml();
        return resposta.SetarDadosRecord();
    }
};

N_CLASSE(TnZovDPPegarDadosRFBWebService);

}
