/*
 * Fills a report with its head and its rows. The constructor finds out for whom it is, from the
 * process's own parameter or else from the selection, and looks the name up in the database.
 * Adding a table copies the texts of a dataset's fields, so the report no longer needs the dataset
 * afterwards.
 */
#include "nRelatorio.h"
#include "nDMPowerParam.h"
#include "nParametrosDescritos.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilDB.h"

namespace {

bool Aparece(const TField &campo) { return campo.Visible && campo.Definicao.Visible && campo.DataType != ftBlob; }

std::vector<TField *> CamposVisiveis(const TnClientDataSet &dados)
{
    std::vector<TField *> campos;
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (TField &campo = dados.Fields(i); Aparece(campo)) {
            const auto codigo = std::ranges::find(campos, campo.Descreve);
            // A field goes right behind the one that its Descreve points to, if that is listed
            // already, else to the end: A, B and then C, which describes A, give A, C, B.
            campos.insert(codigo == campos.end() ? codigo : codigo + 1, &campo);
        }
    return campos;
}

}

TnRelatorio::TnRelatorio(const QString &titulo, const TnpqPowerParam *parametros) : Titulo(titulo)
{
    // An office is named by the person of the same code.
    static constexpr struct {
        const char *Parametro, *Tabela, *Nome, *Condicao;
    } Escritorio{"pCodigoEscrit", "PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :CODIGO"},
        Empresa{"pCodigoEmpresa", "EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :CODIGO"};
    const auto &dono = PegarProduto() == 0 ? Empresa : Escritorio;
    const auto proprio = parametros ? parametros->ParamUnCheck(dono.Parametro) : std::nullopt;
    const int64_t codigo = proprio ? proprio->AsInteger() : VarToIntDef(Selecao().Param(dono.Parametro));
    // Without a code or a connection the report simply has no issuer line.
    if (codigo && nDMConexao.Conectada())
        Emitente = QString("%1 - %2")
                       .arg(codigo, 4, 10, QChar('0'))
                       .arg(PegarValorCampo(dono.Tabela, dono.Nome, dono.Condicao, {codigo}).AsString());
    if (&dono == &Empresa)
        CodigoEmpresa = codigo;

    if (parametros)
        Parametros = DescreverParametros(*parametros, codigo && proprio ? &proprio->Campo : nullptr);
}

TnTabelaRelatorio &TnRelatorio::AddTabela(TnClientDataSet &dados, std::vector<TField *> colunas)
{
    if (colunas.empty())
        colunas = CamposVisiveis(dados);
    TnTabelaRelatorio &tabela = Tabelas.emplace_back();
    for (const TField *campo : colunas) {
        const bool lista = !campo->Definicao.NomesValores.empty();
        // This relies on the order of the field types. A field with named values shows a name, so
        // it is set as text even if it stores a number.
        tabela.Colunas.push_back({campo->Caption(), !lista && campo->DataType >= ftSmallint && campo->DataType <= ftFloat,
                                  lista || campo->DataType >= ftString});
    }
    // A closed dataset still gives its columns, and the table prints without rows.
    if (!dados.Active())
        return tabela;
    // The count below must cover all rows, not just those fetched so far.
    dados.FetchAll();
    for (int i = 0; i < dados.RecordCount(); ++i)
        dados.NaPosicao(i, [&] {
            QStringList &linha = tabela.Linhas.emplace_back();
            linha.reserve(qsizetype(colunas.size()));
            for (const TField *campo : colunas)
                linha << campo->Text();
        });
    return tabela;
}
