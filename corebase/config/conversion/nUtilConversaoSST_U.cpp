/*
 * Fills a code table from a text file that the settings name. The file is read and checked as a
 * whole before the database is touched; then all rows go in under one transaction.
 */
#include "nUtilConversaoSST_U.h"
#include "nDMConvBase.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilArquivo.h"

namespace nUtilConversaoSST_U {

namespace {

// Indexed by the value of TEnumTipoConversao, so the order of the entries must follow that enum.
constexpr struct {
    const char *Lista, *Tabela;
} Conversoes[] = {{"AgenteCausador", "CATSITGERADORADOENCA"}, {"NaturezaLesao", "NATUREZALESAOSST"}};

std::vector<std::pair<int64_t, QString>> LerLista(const QString &lista)
{
    const QString arquivo = CriarINIProduto().Ler("SST", lista);
    if (arquivo.isEmpty())
        throw Exception(QString("Informe o arquivo da tabela do eSocial na chave \"%1\" da seção \"SST\" das configurações.").arg(lista));
    std::vector<std::pair<int64_t, QString>> itens;
    for (QString linha : LerArquivo(arquivo).split('\n')) {
        // The untouched line is kept for the message, since taking the code below shortens linha.
        // Trimming also removes the \r of Windows files.
        const QString inteira = Trim(linha);
        if (inteira.isEmpty())
            continue;
        int64_t codigo;
        // Only the first semicolon separates: "2;Dois; d'água" gives 2 and "Dois; d'água".
        if (!TryStrToInt(Trim(PegarProximoToken(linha, ";")), codigo) || Trim(linha).isEmpty())
            throw Exception(QString("A linha \"%1\" do arquivo \"%2\" não tem a forma \"código;descrição\".").arg(inteira, arquivo));
        itens.emplace_back(codigo, Trim(linha));
    }
    if (itens.empty())
        throw Exception(QString("O arquivo \"%1\" está vazio.").arg(arquivo));
    return itens;
}

}

void TnUtilConversaoSSTBase::ExecutarConversao()
{
    const QString tabela = Conversoes[tipo].Tabela;
    const auto itens = LerLista(Conversoes[tipo].Lista);
    dm.Reconectar(10, false);
    dm.StartTransaction(1);
    try {
        dm.IncProgresso("Incluindo Registros na tabela " + tabela + "...");
        for (const auto &[codigo, descricao] : itens)
            dm.ExecutarSQL(Format(" INSERT INTO %s (CODIGOSITUACAO, DESCRICAO, DATAINICIAL) VALUES (%s, %s, %s)",
                                  {tabela, ValorParaSQL(codigo), ValorParaSQL(descricao), ValorParaSQL(EncodeDate(2021, 1, 1), ftDate)}));
        dm.Commit(1);
    } catch (...) {
        // A code that occurs twice fails at its second insert; the rollback then takes back the
        // rows before it, and the caller still gets the error.
        dm.RollBack(1);
        throw;
    }
}

}
