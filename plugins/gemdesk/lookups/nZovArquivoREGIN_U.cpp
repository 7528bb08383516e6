#include "nZovArquivoREGIN_U.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include <QFile>
#include <QStringDecoder>
#include <QXmlStreamReader>

namespace nZovArquivoREGIN_U {
namespace {

void LerFilhos(QXmlStreamReader &xml, const QString &caminho, QHash<QString, QString> &textos)
{
    QString texto;
    QStringList lidos;
    while (!xml.atEnd() && xml.readNext() != QXmlStreamReader::EndElement) {
        if (xml.isCharacters()) {
            texto += xml.text();
        } else if (xml.isStartElement()) {
            constexpr int Niveis = 4; // nothing that is read lies deeper
            const QString nome = xml.name().toString();
            if (lidos.contains(nome) || caminho.count(u'/') >= Niveis) {
                xml.skipCurrentElement();
                continue;
            }
            lidos << nome;
            LerFilhos(xml, caminho + u'/' + nome, textos);
        }
    }
    textos.insert(caminho, texto);
}

/// Some registries encode the description of an activity twice.
QString DecodificarDeNovo(const QString &texto)
{
    const bool latina = std::ranges::all_of(texto, [](QChar c) { return c.unicode() <= 0xFF; });
    const QByteArray bytes = latina ? texto.toLatin1() : CodificarWin1252(texto);
    QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString decodificado = utf8(bytes);
    return utf8.hasError() || bytes.count('?') != texto.count(u'?') ? texto : decodificado;
}

}

// ---- the file

void TImportadorRegin::Ler()
{
    QFile origem(arquivo);
    if (!origem.open(QIODevice::ReadOnly))
        throw Exception(QString("O arquivo \"%1\" não pôde ser lido: %2").arg(arquivo, origem.errorString()));
    QXmlStreamReader xml(&origem);
    const bool ruc = xml.readNextStartElement() && xml.name() == u"Ruc" && xml.namespaceUri().isEmpty();
    if (ruc)
        LerFilhos(xml, {}, textos);
    if (xml.hasError())
        throw Exception(QString("O arquivo não é um XML válido: %1 (linha %2)").arg(xml.errorString()).arg(xml.lineNumber()));
    if (!ruc)
        throw Exception("Arquivo mal formatado ou com formato inválido!");
}

QString TImportadorRegin::Texto(const char *elemento) const { return Trim(textos.value(QString("/ROWSET/") + elemento)); }

int64_t TImportadorRegin::Numero(const char *elemento) const
{
    int64_t numero = 0;
    if (!TryStrToInt(Texto(elemento), numero))
        throw EConvertError(QString("\"%1\" em %2 não é um número inteiro.").arg(Texto(elemento), elemento));
    return numero;
}

TDateTime TImportadorRegin::ConverterData(const char *elemento) const
{
    const int64_t data = Numero(elemento);
    return EncodeDate(int(data / 10000), int(data / 100 % 100), int(data % 100));
}

QString TImportadorRegin::Cep() const { return nMaskDoFormatText("99.999-999", Numero("RUC_COMP/RCO_ZONA_POSTAL")); }

QString TImportadorRegin::PegarApelido() const
{
    const int64_t filial = VarToIntDef(Texto("RUC_GENERAL/RGE_CGC_CPF").mid(8, 4));
    return filial == 1 ? QString("Matriz") : QString("Filial %1").arg(filial);
}

// ---- what it refers to

QString TImportadorRegin::Frase(const char *inicio, const QString &fim) const { return QString("%1 \"%2\" %3").arg(inicio, Nome(), fim); }

bool TImportadorRegin::Confirmar(const char *inicio, const QString &fim) const
{
    if (nMessageDlg(Frase(inicio, fim), mtConfirmation, {"Sim", "Não"}) == 0)
        return true;
    nShowMessage("Importação cancelada pelo usuário.");
    return false;
}

/// Head office and branches have the same first eight characters. A name alone says it only of a company without a number.
int64_t TImportadorRegin::PegarEmpresa(const QString &cnpj) const
{
    if (const Variant empresa =
            PegarValorCampo("ESTAB", "min(CODIGOEMPRESA)", "TIPOINSCR = 2 and INSCRFEDERAL like :RAIZ", {cnpj.section(u'/', 0, 0) + "/%"});
        !empresa.IsNull())
        return empresa.AsInteger();
    const auto simples = [](const QString &nome) { return LimparAcentuacao(nome.trimmed()).toUpper().left(100); };
    const auto empresas = ExecutarSQL("select E.CODIGOEMPRESA, E.NOMEEMPRESA from EMPRESA E where not exists (select 1 from ESTAB S "
                                      "where S.CODIGOEMPRESA = E.CODIGOEMPRESA and S.INSCRFEDERAL is not null) order by 1");
    for (; !empresas->Eof(); empresas->Next())
        if (simples(empresas->Fields(1).AsString()) == simples(Nome()))
            return empresas->Fields(0).AsInteger();
    return Confirmar("Empresa", "não encontrada, deseja cadastrar a mesma?") ? CadastrarEmpresa() : 0;
}

int64_t TImportadorRegin::CadastrarEmpresa() const
{
    try {
        const auto empresas = ExigirDMNovo<TnDMClientDataSet>("TnZovDMEmpresa");
        empresas->CriarForm(); // the person's rights hold
        empresas->nClientDataSetOpen();
        TnEdicao edicao(empresas->nClientDataSet, TnEdicao::Nova);
        empresas->Campo("NOMEEMPRESA") = Nome();
        edicao.Post();
        return empresas->Campo("CODIGOEMPRESA").AsInteger();
    } catch (const Exception &erro) {
        throw Exception("Erro ao cadastrar empresa: " + erro.Message());
    }
}

QString TImportadorRegin::PegarAtividadeFederal() const
{
    const QString codigo = nMaskDoFormatText("0000-0/00", Numero("RUC_GENERAL/RGE_TAE_COD_ACTVD"));
    const auto atividades = ExigirDMNovo<TnDMClientDataSet>("TnZovDMAtivFederal");
    atividades->CriarForm();
    if (atividades->BuscarRegistro({codigo}))
        return codigo;
    TnEdicao edicao(atividades->nClientDataSet, TnEdicao::Nova);
    atividades->Campo("CODIGOATIVFEDERAL") = codigo;
    atividades->Campo("DESCRATIVFEDERAL") = Trim(DecodificarDeNovo(Texto("GROUPTAB_ACTV_ECON/TAB_ACTV_ECON/TAE_DESC")));
    edicao.Post();
    return codigo;
}

Variant TImportadorRegin::PegarTipoLogradouro() const
{
    const QString tipo = LimparAcentuacao(Texto("RUC_ESTAB/RES_TTL_TIP_LOGRADORO"));
    const auto tipos = ExecutarSQL("select CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD from TIPOLOGRADOURO order by char_length(DESCRTIPOLOGRAD), 1");
    for (; !tipo.isEmpty() && !tipos->Eof(); tipos->Next()) // "Via" before "Rodovia"
        if (tipos->Fields(1).Contem(tipo))
            return tipos->Fields(0).AsVariant();
    return {};
}

Variant TImportadorRegin::PegarMunicipio() const
{
    const QString estado = Texto("RUC_COMP/RCO_TES_COD_ESTADO"), codigo = QString::number(Numero("RUC_COMP/RCO_TMU_COD_MUN"));
    // A municipality's code means something within its state only.
    Variant municipio = PegarValorCampo("MUNICIPIO", "CODIGOMUNIC",
                                        "SIGLAESTADO = :ESTADO and trim(leading '0' from CODIGOESTAD) = :CODIGO", {estado, codigo});
    if (municipio.IsNull())
        municipio =
            PegarValorCampo("MUNICIPIO", "CODIGOMUNIC", "SIGLAESTADO = :ESTADO and CEPMUNIC = :CEP", {estado, Cep().left(6) + "-000"});
    if (municipio.IsNull())
        throw Exception(QString("Munícipio não encontrado.\r\nCódigo: %1\r\nCep: %2").arg(codigo).arg(Numero("RUC_COMP/RCO_ZONA_POSTAL")));
    return municipio;
}

// ---- the establishment

void TImportadorRegin::PreencherEstabelecimento()
{
    const auto copiar = [this](const char *campo, const char *elemento) {
        const QString texto = Texto(elemento);
        estab[campo] = texto.isEmpty() ? Variant() : Variant(texto);
    };
    estab["NOMEESTAB"] = Nome();
    estab["NOMEESTABCOMPLETO"] = Nome();
    copiar("NOMEFANTASIA", "RUC_ESTAB/RES_NOM_ESTAB");
    estab["CODIGOTIPOLOGRAD"] = PegarTipoLogradouro();
    copiar("ENDERECOESTAB", "RUC_ESTAB/RES_DIRECCION");
    copiar("COMPLENDERESTAB", "RUC_ESTAB/RES_IDENT_COMP");
    estab["NUMENDERESTAB"] = VarToIntDef(Texto("RUC_ESTAB/RES_NUME")); // "S/N"
    copiar("BAIRROENDERESTAB", "RUC_ESTAB/RES_URBANIZACION");
    // Of a stored one the registry dates a new address itself.
    const bool novo = estab.State() == dsInsert;
    const TDateTime incorporacao = ConverterData("RUC_COMP/RCO_FEC_INCORP");
    if (novo)
        estab["DATAALTERENDER"] = incorporacao;
    copiar("SIGLAESTADO", "RUC_COMP/RCO_TES_COD_ESTADO");
    estab["CODIGOMUNIC"] = PegarMunicipio();
    estab["CEPENDERESTAB"] = Cep();
    estab["CODIGONATURJURID"] = Numero("RUC_COMP/RCO_TNC_COD_NATUR");
    const QString atividade = PegarAtividadeFederal();
    if (novo || estab["CODIGOATIVFEDERAL"].AsString() != atividade) {
        estab["CODIGOATIVFEDERAL"] = atividade;
        estab["DATAALTERATIVFED"] = novo ? incorporacao : Date();
    }
    copiar("NUMEROREGIST", "RUC_COMP/RCO_NUM_REG_MERC");
    estab["DATAREGIST"] = ConverterData("RUC_COMP/RCO_FEC_CONST_NASC");
    copiar("INSCRESTAD", "RUC_GENERAL/RGE_RUC");
    estab["CAPITALSOCIAL"] = double(Numero("RUC_COMP/RCO_VAL_CAP_SOC")) / 100;
}

void TImportadorRegin::InserirEstabelecimento(int64_t empresa, const QString &cnpj)
{
    estab.Append();
    estab["CODIGOEMPRESA"] = empresa;
    estab["APELIDOESTAB"] = PegarApelido();
    estab["DATAINICIOATIV"] = ConverterData("RUC_GENERAL/RGE_FEC_INI_ACT_EC");
    estab["DATAENCERATIV"] = DataFinalAberta();
    estab["SOCIEDADECONTAPARTICIPACAO"] = "0";
    estab["TIPOINSCR"] = 2;
    estab["INSCRFEDERAL"] = cnpj;
    estab["TIPOREGIST"] = 1; // Junta Comercial
    estab["CODIGOTABFERIADO"] = 1;
    estab["VALORNOMINALCOTAS"] = 1;
    PreencherEstabelecimento();
    estab.Post();
}

void TImportadorRegin::Importar()
{
    Ler();
    const QString cnpj = FormatarInscrFederal(nifCNPJ, Texto("RUC_GENERAL/RGE_CGC_CPF"));
    try {
        // The registry may show the rows of one company only.
        if (estab.Locate("INSCRFEDERAL", cnpj) || PegarRegistro(estab, "ESTAB", "INSCRFEDERAL = :CNPJ", {cnpj})) {
            estab.Edit();
            PreencherEstabelecimento();
            estab.Post();
            nShowMessage(Frase("Estabelecimento", "atualizado com sucesso."));
        } else if (const int64_t empresa = PegarEmpresa(cnpj); empresa
                   && Confirmar("Estabelecimento",
                                QString("não encontrado, deseja cadastrar o mesmo na empresa %1 - %2?")
                                    .arg(empresa)
                                    .arg(PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsString()))) {
            InserirEstabelecimento(empresa, cnpj);
            nShowMessage(Frase("Estabelecimento", "criado com sucessso."));
        }
    } catch (const EAbort &) {
        throw;
    } catch (const Exception &erro) {
        throw Exception("Erro ao inserir/Atualizar estabelecimento: " + erro.Message());
    }
}

}
