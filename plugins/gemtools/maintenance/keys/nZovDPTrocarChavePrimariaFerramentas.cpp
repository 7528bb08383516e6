// The tools that relate the origin's rows to their new keys. They change the grids only.
#include "nZovDPTrocarChavePrimariaTabela_U.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"
#include <QXmlStreamReader>

namespace nZovDPTrocarChavePrimariaTabela_U {
namespace {

constexpr char ArquivosXML[] = "*.xml (*.xml)";

QString Conflito(qsizetype quantos, const QString &detalhe)
{
    return QString("Conflito: %1 -> %2").arg(PreencherEsquerda(QString::number(quantos), 3), detalhe);
}

/// New codes for one group of the destination's rows: behind a code up to the maximum, then those that are vacant below it.
struct TnCodigosNovos {
    QString Tabela, Coluna;
    TFieldsWhere Grupo;
    int64_t Maximo, Ultimo;
    bool Cheio = false;
    QSet<int64_t> Dados;

    int64_t Proximo()
    {
        if (!Cheio && Ultimo >= Maximo) {
            Cheio = true;
            Ultimo = 0;
        }
        do
            Ultimo = Cheio ? PegarCodigoVago(Tabela, Coluna, Grupo.Condicao, Grupo.Valores, Maximo, Ultimo + 1) : Ultimo + 1;
        while (Dados.contains(Ultimo));
        Dados << Ultimo;
        return Ultimo;
    }
};

/// Which values stand in one row of a grid only.
class TnDistintas {
public:
    explicit TnDistintas(const TnClientDataSet &grade) : grade(grade) {}
    /// Whether those that the current row of a grid has in these columns do.
    bool Tem(const QStringList &colunas, const TnClientDataSet &linha)
    {
        const auto [contagem, nova] = contagens.try_emplace(colunas);
        if (nova)
            grade.EmTodas([&] { ++contagem->second[Texto(grade, colunas)]; });
        return contagem->second.value(Texto(linha, colunas)) == 1;
    }

private:
    static QString Texto(const TnClientDataSet &linha, const QStringList &colunas)
    {
        QStringList valores;
        for (const QString &coluna : colunas)
            valores << linha[coluna].AsString();
        return valores.join('\n');
    }
    const TnClientDataSet &grade;
    std::map<QStringList, QHash<QString, int>> contagens;
};

}

void TnZovDPTrocarChavePrimariaTabela::Filtrar(TnAcaoForm &botao)
{
    QString filtro = nClientDataSet.Filter();
    const bool filtrada = nClientDataSet.Filtered();
    nClientDataSet.SetFiltered(false);
    botao.SetCaption("Filtrar");
    if (filtrada || !nInputQuery("Filtro query", "Filtro:", filtro) || Trim(filtro).isEmpty())
        return;
    try {
        nClientDataSet.SetFilter(filtro);
        nClientDataSet.SetFiltered(true);
    } catch (const Exception &) {
        nClientDataSet.SetFiltered(false);
        throw;
    }
    botao.SetCaption("Filtrar ✓");
}

void TnZovDPTrocarChavePrimariaTabela::RelacionarAutomaticamente()
{
    if (CamposRelacionamento.isEmpty())
        throw Exception("Marque os campos para relacionamento.");
    EmBloco("Pesquisar", [&] {
        TnDistintas naOrigem(nClientDataSet), noDestino(cdsDestino);
        cdsDestino.SetIndexFieldNames(CamposRelacionamento.join(';'));
        nClientDataSet.ForEach([&] {
            const VariantList valores = Valores(CamposRelacionamento);
            QStringList preenchidas;
            for (size_t i = 0; i < valores.size(); ++i)
                if (!valores[i].AsString().isEmpty())
                    preenchidas << CamposRelacionamento[qsizetype(i)];
            // Empty fields tell nobody apart: the others must do so, in both databases.
            if (!SemSituacao() || preenchidas.isEmpty()
                || (preenchidas != CamposRelacionamento
                    && !(naOrigem.Tem(preenchidas, nClientDataSet) && noDestino.Tem(preenchidas, nClientDataSet)))
                || !cdsDestino.FindKey(valores))
                return;
            Relacionar(cdsDestino);
            Escrever({}, "Ok: " + CamposRelacionamento.join(';'));
        });
    });
}

void TnZovDPTrocarChavePrimariaTabela::CopiarCampo()
{
    const TField *campo = CampoSelecionado ? CampoSelecionado() : nullptr;
    if (!campo || campo->Index() >= chave.size())
        return;
    EmBloco("Copiar Coluna", [&] {
        nClientDataSet.ForEach([&] {
            if (!SemSituacao())
                return;
            VariantList destino = Valores(chave, "_D");
            destino[size_t(campo->Index())] = Valores(chave)[size_t(campo->Index())];
            Escrever(destino, {});
            if (Completa())
                Escrever({}, "Copiado: " + campo->FieldName);
        });
    });
}

int64_t TnZovDPTrocarChavePrimariaTabela::LerMaximo() const
{
    const int64_t maximo = ModoWizard() && IgnoraConfirmacoes() ? Param("pCodigoMaximo").AsInteger(INT32_MAX) : VarToIntDef(Maximo, -1);
    if (maximo < 0)
        throw Exception("Esta informação é obrigatória: Máximo");
    return maximo;
}

void TnZovDPTrocarChavePrimariaTabela::CodigoNovo()
{
    if (nClientDataSet[chave.last()].DataType > ftFloat)
        throw Exception(QString("Campo %1 não é numérico").arg(chave.last()));
    const QStringList colunas = chave.first(chave.size() - 1);
    std::optional<TnCodigosNovos> codigos;
    QString grupo = "^";
    const auto comecarGrupo = [&](int64_t maior) {
        const bool primeiro = !codigos;
        const int64_t maximo = LerMaximo(), vagos = Variant(IntervaloVago).AsInteger();
        TFieldsWhere onde;
        for (const QString &coluna : colunas)
            onde.Add(coluna, nClientDataSet[coluna].AsVariant());
        if (primeiro && maximo < maior)
            maior = PegarProximoCodigo(tabela, chave.last(),
                                       TemDados({}, onde.Condicao, " and ") + QString("%1 <= %2").arg(chave.last()).arg(maximo),
                                       onde.Valores, maximo)
                - 1;
        codigos = TnCodigosNovos{tabela, chave.last(), onde, maximo, maior + (primeiro ? vagos : 0)};
        for (int64_t pular = codigos->Ultimo >= maximo ? vagos : 0; pular > 0; --pular)
            codigos->Proximo();
        grupo = Texto(colunas);
    };
    EmBloco("Código Novo", [&] {
        nClientDataSet.ForEach([&] {
            if (Texto(colunas) != grupo) {
                const Variant maior = MaiorDoGrupo();
                if (maior.IsNull() && ModoWizard() && IgnoraConfirmacoes())
                    return Escrever({}, "Não necessário");
                if (maior.IsNull())
                    throw Exception("A empresa origem não existe na destino, não é necessário gerar novos códigos.");
                comecarGrupo(maior.AsInteger());
            }
            if (!SemSituacao())
                return;
            VariantList destino = Valores(chave);
            destino.back() = codigos->Proximo();
            Escrever(destino, "Novo");
        });
    });
    SetTemAlteracao(true);
}

/// Keys stay as they are: the exchange finds its rows by them.
void TnZovDPTrocarChavePrimariaTabela::AlterarTextos(const QString &progresso, const std::function<QString(const QString &)> &alterar)
{
    EmBloco(progresso, [&] {
        for (TnClientDataSet *grade : {&nClientDataSet, &cdsDestino})
            grade->ForEach([&] {
                for (const QString &coluna : CamposMostrados)
                    if (TField &campo = (*grade)[coluna]; campo.DataType == ftString && !campo.IsNull() && !chave.contains(coluna)) {
                        grade->Edit();
                        campo = alterar(campo.AsString()).toUpper();
                    }
                grade->CheckBrowseMode();
            });
    });
}

// ---- conflicts

bool TnZovDPTrocarChavePrimariaTabela::VerificarConflitos()
{
    bool tem = false;
    EmBloco("Verificar Conflitos", [&] { tem = VerificarDestinos() || VerificarIndices(); });
    return tem;
}

bool TnZovDPTrocarChavePrimariaTabela::VerificarDestinos()
{
    QHash<QString, QStringList> origens;
    nClientDataSet.ForEach([&] {
        if (Completa())
            origens[Texto(chave, "_D")] << Texto(chave);
    });
    bool tem = false;
    nClientDataSet.ForEach([&] {
        if (const QStringList juntas = Completa() ? origens.value(Texto(chave, "_D")) : QStringList(); juntas.size() > 1) {
            Escrever({}, Conflito(juntas.size(), juntas.join('_')));
            tem = true;
        } else if (Completa() && EmConflito())
            Escrever({}, "Sem Conflito");
    });
    return tem;
}

bool TnZovDPTrocarChavePrimariaTabela::VerificarIndices()
{
    if (tabela == "PESSOA" || std::ranges::none_of(unicas, [this](const QString &coluna) { return chave.contains(coluna); }))
        return false;
    QHash<QString, int> iguais;
    nClientDataSet.ForEach([&] { ++iguais[Texto(unicas)]; });
    bool tem = false;
    nClientDataSet.ForEach([&] {
        const QString valores = Texto(unicas);
        const int quantas = iguais.value(valores);
        if (valores.isEmpty() || (quantas == 1 && !EmConflito() && (!Completa() || Texto(chave) == Texto(chave, "_D"))))
            return;
        Escrever({}, Conflito(quantas, "Índice:" + QStringList(quantas, '(' + valores + ')').join('_')));
        tem = true;
    });
    return tem;
}

// ---- keeping a relation

bool TnZovDPTrocarChavePrimariaTabela::GravarNaOrigem(const Variant &relacao, bool conferida)
{
    return transferir.Grafo().Existe("USRCONFIGURACAOTABELA")
        && origem.ExecutarSQLDireto(
               "update USRCONFIGURACAOTABELA set XMLRELAC = :pXMLRELAC, CONFERIDA = :pCONFERIDA where TABELA = :pTabela",
               {relacao, conferida ? "1" : "0", tabela})
        > 0;
}

void TnZovDPTrocarChavePrimariaTabela::Salvar()
{
    const bool naOrigem =
        ModoWizard() && (IgnoraConfirmacoes() || nZovManutencao::Confirma("Deseja gravar as configurações na base de Origem?"));
    QString arquivo = naOrigem ? QString() : SelecionarArquivo("Salvar Configurções", ArquivosXML, true, tabela + ".xml");
    if (!naOrigem && arquivo.isEmpty())
        return;

    QString texto;
    bool conferida = true;
    QXmlStreamWriter xml(&texto);
    xml.setAutoFormatting(true);
    xml.writeStartElement("ROWDATA");
    EmBloco("Salvar Configurções...", [&] {
        nClientDataSet.ForEach([&] {
            conferida &= !SemSituacao() && !EmConflito();
            if (SemSituacao())
                return;
            xml.writeEmptyElement("ROW");
            for (int i = 0; i <= 2 * chave.size(); ++i) // destinations, state, key
                xml.writeAttribute(nClientDataSet.Fields(i).FieldName, nClientDataSet.Fields(i).AsVariant().AsString());
        });
    });
    xml.writeEndElement();

    if (!naOrigem)
        GravarArquivo(texto, arquivo.section('/', -1).contains('.') ? arquivo : arquivo + ".xml");
    else if (!GravarNaOrigem(texto, conferida))
        throw Exception(
            QString("As configurações não foram gravadas: a tabela %1 não tem registro em USRCONFIGURACAOTABELA na base de Origem.")
                .arg(tabela));
}

void TnZovDPTrocarChavePrimariaTabela::Abrir()
{
    QString texto;
    if (ModoWizard() && nZovManutencao::Confirma("Deseja carregar as configurações da base de Origem?"))
        texto = PegarValorCampo("USRCONFIGURACAOTABELA", "XMLRELAC", "TABELA = :TABELA", {tabela}, origem).AsString();
    else if (const QString arquivo = SelecionarArquivo("Abrir Configurções", ArquivosXML); !arquivo.isEmpty())
        texto = LerArquivo(arquivo);
    if (texto.isEmpty())
        return;

    QHash<QString, std::pair<VariantList, QString>> salvas;
    QXmlStreamReader xml(texto);
    while (!xml.atEnd())
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name().toString() == "ROW") {
            const QXmlStreamAttributes linha = xml.attributes();
            QStringList de;
            VariantList para;
            for (const QString &coluna : chave) {
                if (!linha.hasAttribute(coluna))
                    xml.raiseError();
                de << linha.value(coluna).toString();
                para.push_back(linha.value(coluna + "_D").isEmpty() ? Variant() : Variant(linha.value(coluna + "_D").toString()));
            }
            salvas[de.join(';')] = {para, linha.value(QString(Situacao)).toString()};
        }
    if (xml.hasError())
        throw Exception(QString("O arquivo não tem um relacionamento da tabela %1.").arg(tabela));
    EmBloco("Abrir Configurções...", [&] {
        nClientDataSet.ForEach([&] {
            if (const auto salva = salvas.find(Texto(chave)); salva != salvas.end())
                Escrever(salva->first, salva->second);
        });
    });
    SetTemAlteracao(true);
}

}
