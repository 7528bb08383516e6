#include "zIriIntegracaoClientes_U.h"
#include "nClasses.h"
#include "nCripto.h"
#include "nPrograma.h"
#include "nSOAP.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilInscr.h"
#include "zIriTipos.h"
#include <QJsonDocument>
#include <QJsonObject>
#include <QXmlStreamReader>

using namespace zIriTipos;

namespace zIriIntegracaoClientes_U {

namespace {

constexpr int RevendaPropria = 3; ///< the maker among the resellers

/// What the central answers when it has done as it was told.
enum TnCodigoHulmo { StatusAtualizado = 100, ContatosAtualizados = 101 };

using TnElementos = std::vector<TnElementoSOAP>;

/// Settings of the central, beside its address.
QString Configuracao(const char *chave, const QString &padrao = {}) { return CriarINIProduto().Ler(QStringLiteral("Hulmo"), QLatin1String(chave), padrao); }

QString ChamarHulmo(const QString &operacao, const TnElementos &argumentos)
{
    const TnSOAP hulmo{EnderecoServico(QStringLiteral("Hulmo")), Configuracao("EspacoNomes", QStringLiteral("http://tempuri.org/"))};
    return hulmo.Chamar(operacao, argumentos, operacao + QStringLiteral("Result"));
}

/// The text of the first element of this name.
QString LerElemento(const QString &resposta, QStringView nome)
{
    QXmlStreamReader xml(resposta);
    while (!xml.atEnd())
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == nome)
            return xml.readElementText(QXmlStreamReader::SkipChildElements);
    throw Exception(QStringLiteral("A resposta da central de clientes não pôde ser lida."));
}

int64_t PedirChave(const QString &operacao, const TnElementos &argumentos)
{
    int64_t chave;
    if (!TryStrToInt(LerElemento(ChamarHulmo(operacao, argumentos), operacao + QStringLiteral("Result")), chave))
        throw Exception(QStringLiteral("A central de clientes não informou a chave do cliente."));
    return chave;
}

void Mandar(const QString &operacao, const TnElementos &argumentos, TnCodigoHulmo esperado)
{
    const QString resposta = ChamarHulmo(operacao, argumentos);
    if (const QString codigo = LerElemento(resposta, u"Codigo"); codigo != QString::number(esperado))
        throw Exception(codigo + QStringLiteral(" - ") + LerElemento(resposta, u"Mensagem"));
}

QString PegarTipoPersonContact(int64_t tipo)
{
    static const QStringList tipos{"CELULAR", "CELULARCOMERCIAL", "FONERESIDENCIAL", "FONECOMERCIAL", "FONERECADO", "FAX", "SKYPE", "EMAILPESSOAL", "EMAILEMPRESA", "EMAILALTERNATIVO"};
    return tipos.value(tipo, tipos[tcFoneComercial]);
}

QString RetornaTipoInscrFederal(int64_t tipo)
{
    return tipo == 1 ? QStringLiteral("CPF") : tipo == 2 ? QStringLiteral("CNPJ") : tipo == 3 ? QStringLiteral("CEI") : QString();
}

TnElementos MontarPersonContactArray(int codigoPessoaFin)
{
    TnElementos contatos;
    const auto linhas = ExecutarSQL(QStringLiteral("select TIPOCONTATO, VALOR from PESSOACONTATO where CODIGOPESSOAFIN = :PESSOA order by CODIGOPESSOACONTATO"), {codigoPessoaFin});
    linhas->ForEach([&] {
        contatos.push_back({QStringLiteral("Contato"), {}, {{QStringLiteral("Tipo"), PegarTipoPersonContact(linhas->Fields(0).AsInteger())},
            {QStringLiteral("Valor"), linhas->Fields(1).AsString()}, {QStringLiteral("Ativo"), QStringLiteral("true")}}});
    });
    return contatos;
}

void EnviarContatos(int64_t chave, int codigoPessoaFin)
{
    Mandar(QStringLiteral("AtualizarContatos"), {{QStringLiteral("Chave"), QString::number(chave)}, {QStringLiteral("Contatos"), {}, MontarPersonContactArray(codigoPessoaFin)}}, ContatosAtualizados);
}

/// A registration number as the central knows it. A CNPJ can have letters.
QString SemMascara(const QString &inscricao) { return LimparStrToAlphaNumeric(inscricao, QStringLiteral("0")); }

/// A person as the central keeps it.
TnElementos MontarCliente(const TnClientDataSet &pessoa)
{
    const int codigo = int(pessoa["CODIGOPESSOAFIN"].AsInteger());
    const TnSegmentacaoCliente segmento = TnIntegracaoClientesOutrosSistemas::PegarSegmentacaoCliente(codigo);
    return {
        {QStringLiteral("Nome"), DeCripto(pessoa["NOME"].AsString())}, // some of the maker's programs keep it enciphered
        {QStringLiteral("TipoInscricao"), RetornaTipoInscrFederal(pessoa["TIPOINSCFEDERAL"].AsInteger())},
        {QStringLiteral("Inscricao"), SemMascara(pessoa["INSCFEDERAL"].AsString())},
        {QStringLiteral("CodigoRevenda"), pessoa["CODIGOREVENDA"].AsString()},
        {QStringLiteral("Municipio"), pessoa["NOMEMUNIC"].AsString()},
        {QStringLiteral("Estado"), pessoa["SIGLAESTADO"].AsString()},
        {QStringLiteral("Bairro"), pessoa["NOMEBAIRRO"].AsString()},
        {QStringLiteral("Endereco"), pessoa["ENDERECO1"].AsString()},
        {QStringLiteral("CEP"), pessoa["CEP"].AsString()},
        {QStringLiteral("Numero"), pessoa["NRENDERECO"].AsString()},
        {QStringLiteral("Complemento"), pessoa["COMPLEMENTO"].AsString()},
        {QStringLiteral("Situacao"), pessoa["CLIENTEATIVO"].AsInteger() == 1 ? QStringLiteral("ATIVO") : QStringLiteral("INATIVO")},
        {QStringLiteral("CodigoSegmento"), QString::number(segmento.Codigo)},
        {QStringLiteral("DescricaoSegmento"), segmento.Descricao},
        {QStringLiteral("CodigoPessoa"), QString::number(codigo)},
    };
}

QString ParaJson(const TnElementos &elementos)
{
    QJsonObject json;
    for (const TnElementoSOAP &elemento : elementos)
        json[elemento.Nome] = elemento.Texto;
    return QString::fromUtf8(QJsonDocument(json).toJson(QJsonDocument::Compact));
}

int64_t SetCliente(const TnElementos &cliente)
{
    if (EhUsoInterno())
        qInfo().noquote() << "SetCliente:" << ParaJson(cliente);
    const int64_t chave = PedirChave(QStringLiteral("SetCliente"), cliente);
    if (EhUsoInterno())
        qInfo() << "SetCliente: retorno" << chave;
    if (chave == 0)
        throw Exception(QStringLiteral("Não foi possível cadastrar o cliente na Hulmo.") + ParaJson(cliente));
    return chave;
}

}

bool TnIntegracaoClientesOutrosSistemas::EhBaseInterna()
{
    if (!PacoteExiste(QStringLiteral("customdesk")))
        return false;
    const QString cnpj = FormatarInscrFederal(nifCNPJ, Configuracao("CNPJRevenda"));
    return !cnpj.isEmpty() && TabelaCampoExiste(QStringLiteral("USUARIO"), QStringLiteral("CODIGOREVENDA"))
           && PegarTemRegistro(QStringLiteral("PERREVENDA"), QStringLiteral("CNPJREVENDA = :CNPJ and CODIGOREVENDA = :REVENDA"), {cnpj, RevendaPropria});
}

bool TnIntegracaoClientesOutrosSistemas::EhClienteInterno(int codigoPessoaFin)
{
    return EhBaseInterna() && PegarTemRegistro(QStringLiteral("PESSOAFININTERNA"), QStringLiteral("CODIGOPESSOAFIN = :PESSOA"), {codigoPessoaFin});
}

void TnIntegracaoClientesOutrosSistemas::Integrar()
{
    if (PegarProduto() != 0 || !EhBaseInterna())
        return;
    FErros.clear();
    FWarnings.clear();
    FSucessos.clear();
    IntegrarHulmo();
}

void TnIntegracaoClientesOutrosSistemas::IntegrarHulmo()
{
    QString filtro = FilterInterval(QStringLiteral("P.CODIGOPESSOAFIN"), FCodigoClienteIncl);
    Add(filtro, FilterInterval(QStringLiteral("R.CODIGOREVENDA"), FCodigoRevendaIncl), QStringLiteral(" and "));
    const auto pessoas = ExecutarSQL(QStringLiteral("select P.CODIGOPESSOAFIN, P.NOME, P.TIPOINSCFEDERAL, P.INSCFEDERAL, V.NOMEMUNIC, V.SIGLAESTADO, V.NOMEBAIRRO, V.ENDERECO1, V.CEP, V.COMPLEMENTO, "
        "coalesce(E.NRENDERECO, '0') NRENDERECO, coalesce(I.CODIGOREVENDA, 1) CODIGOREVENDA, coalesce(I.CLIENTEATIVO, 0) CLIENTEATIVO from PESSOAFINANCEIRO P "
        "left join PESSOAFININTERNA I on I.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN left join PERREVENDA R on R.CODIGOREVENDA = I.CODIGOREVENDA "
        "left join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and E.PADRAO = '1' left join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO")
        + TemDados(QStringLiteral(" where "), filtro) + QStringLiteral(" order by P.CODIGOPESSOAFIN"));
    pessoas->ForEach([&] {
        const int codigo = int((*pessoas)["CODIGOPESSOAFIN"].AsInteger());
        try {
            EnviarContatos(SetCliente(MontarCliente(*pessoas)), codigo);
        } catch (const std::exception &erro) {
            FErros << QStringLiteral("Hulmo - PessoaFin:%1 ").arg(codigo) + MensagemDe(erro);
        }
    });
}

void TnIntegracaoClientesOutrosSistemas::AtualizarContatosCliente(int codigoPessoaFin)
{
    EnviarContatos(PegarChavePessoa(codigoPessoaFin), codigoPessoaFin);
}

void TnIntegracaoClientesOutrosSistemas::AtualizarStatusCliente(int codigoPessoaFin)
{
    const bool ativo = PegarValorCampo(QStringLiteral("PESSOAFININTERNA"), QStringLiteral("CLIENTEATIVO"), QStringLiteral("CODIGOPESSOAFIN = :PESSOA"), {codigoPessoaFin}).AsInteger() != 0;
    AtualizarStatusCliente(PegarChavePessoa(codigoPessoaFin), ativo);
}

void TnIntegracaoClientesOutrosSistemas::AtualizarStatusCliente(int64_t chave, bool ativo)
{
    Mandar(ativo ? QStringLiteral("AtivarCliente") : QStringLiteral("DesativarCliente"), {{QStringLiteral("Chave"), QString::number(chave)}}, StatusAtualizado);
}

int64_t TnIntegracaoClientesOutrosSistemas::PegarChavePessoa(int codigoPessoaFin)
{
    const Variant inscricao = PegarValorCampo(QStringLiteral("PESSOAFINANCEIRO"), QStringLiteral("INSCFEDERAL"), QStringLiteral("CODIGOPESSOAFIN = :PESSOA"), {codigoPessoaFin});
    return PedirChave(QStringLiteral("PegarChaveCliente"), {{QStringLiteral("Inscricao"), SemMascara(inscricao.AsString())}});
}

TnSegmentacaoCliente TnIntegracaoClientesOutrosSistemas::PegarSegmentacaoCliente(int codigoPessoaFin)
{
    const Variant segmento = PegarValorCampo(QStringLiteral("PESSOAFINCLIENTESEGMENTO C join SEGMENTOEMPRESACLIENTE S on S.CODIGOSEGMENTO = C.CODIGOSEGMENTO"), QStringLiteral("S.CODIGOSEGMENTO, S.DESCRSEGMENTO"),
        QStringLiteral("C.CODIGOPESSOAFIN = :PESSOA and C.DATAINICIOSEGMENTO = (select max(U.DATAINICIOSEGMENTO) from PESSOAFINCLIENTESEGMENTO U where U.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN)"), {codigoPessoaFin});
    return segmento[0].IsNull() ? TnSegmentacaoCliente() : TnSegmentacaoCliente{int(segmento[0].AsInteger()), segmento[1].AsString()};
}

}
