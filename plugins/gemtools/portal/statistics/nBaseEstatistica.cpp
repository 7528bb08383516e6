/*
 * Opens the statistics database and turns its packed reports into datasets. The connection takes
 * its settings from the product's INI and the database name from a text file. LerInformacao
 * unpacks a report with a key from the same settings, and the table of types tells callers how to
 * add up the fields it yields.
 */
#include "nBaseEstatistica.h"
#include "nCompressao.h"
#include "nCripto.h"
#include "nDirDados.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <QFile>
#include <QXmlStreamReader>

namespace nBaseEstatistica {
namespace {

QString Configuracao(const char *chave, const QString &padrao = {})
{
    return DeCripto(CriarINIProduto().Ler("Estatistica", chave, padrao));
}

}

TnConexaoEstatistica::TnConexaoEstatistica()
{
    // A file in the data directory takes precedence over the one beside the program.
    const QString doUsuario = PegarDirDados() + "BaseEstatistica.txt";
    Conectar({.Servidor = Configuracao("Servidor"),
              .Banco = LerArquivo(QFile::exists(doUsuario) ? doUsuario : PegarDiretorioArqProg() + "BaseEstatistica.txt").trimmed(),
              .Usuario = Configuracao("Usuario", "sysdba"),
              .Senha = Configuracao("Senha")});
}

const std::map<int64_t, TnEstatInfo> &PegarEstatisticasConfigCampos()
{
    // The keys are the values of ESTATTIPO. A type with only a name, such as 3, has no details to
    // add up.
    static const std::map<int64_t, TnEstatInfo> tipos{
        {1, {"Geral", false, {"VersaoBanco", "LocalGrupo"}, {"TamanhoBytes"}}},
        {2, {"Contador", false, {"SiglaEstado"}}},
        {3, {"Usuario"}},
        {4, {"Escritorio", false, {"SiglaEstado"}}},
        {5, {"Quantidade", true}},
        {6, {"LogEstacao", true}},
        {7, {"LogEstacaoPorNome", true}},
        {8, {"Empresa"}},
        {9, {"Estabelecimento", false, {"SiglaEstado"}}},
        {10, {"Sócio"}},
        {11, {"ArquivoMorto", true}},
    };
    return tipos;
}

// "11.2" gives "12.0", while "12.1" and an empty version give an empty string.
QString ChecarODS(const QString &versao) { return versao.isEmpty() || versao.section(u'.', 0, 0) == "12" ? QString() : "12.0"; }

bool LerInformacao(const QString &pacote, TnClientDataSet &detalhes)
try {
    TnClientDataSet lidos;
    QXmlStreamReader xml(DeCompressString(pacote, Configuracao("Chave").left(10)));
    while (!xml.atEnd()) {
        if (xml.readNext() != QXmlStreamReader::StartElement)
            continue;
        const QXmlStreamAttributes valores = xml.attributes();
        if (xml.name() == u"campo") {
            lidos.FieldDefs.push_back({valores.value("nome").toString(), valores.value("tipo") == u"numero" ? ftFloat : ftString});
        } else if (xml.name() == u"linha") {
            // The first row opens the dataset, so the fields must be declared before it.
            lidos.Open();
            lidos.Append();
            for (const QXmlStreamAttribute &valor : valores)
                lidos[valor.name().toString()] = valor.value().toString();
            lidos.Post();
        }
    }
    // The caller's dataset is touched only after the whole document has parsed.
    if (xml.hasError())
        return false;
    lidos.Open();
    detalhes.LimparCampos();
    CopyDataCDS(lidos, detalhes);
    detalhes.First();
    return true;
} catch (const Exception &) {
    return false;
}

}
