// Names, descriptions and addresses are rewritten in one letter case.
#include "nGatilhos.h"
#include "nCaixaDasLetras.h"
#include "nConfirma.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"

namespace nZovDPAlterarDescricao_U {

constexpr char nZovSEmpresaNaoSelecionada[] = "Nenhuma empresa foi selecionada!",
               nCtbSValidarDataIncorreta[] = "A data final deve ser igual ou posterior à data inicial!";

// The one option that depends on the two dates: ConfigurarCampo makes them required for it,
// Executar checks them, and its rows in LCTOCTB are limited to that period.
constexpr int Complementos = 4;

// One table to convert. Opcao is the number looked up in pListaDescricao, and rows may share it:
// 24 stands for five tables that are chosen together. Colunas holds names parted by ";", and
// Titulo and Filtro are SQL fragments that go into the select as they stand, so Titulo may be a
// column name or a literal.
struct TnDescricoes {
    int Opcao;
    const char *Tabela, *Colunas, *Progresso;
    const char *Titulo = "0"; ///< 1 for the rows that the usual format writes in capitals
    const char *Filtro = "0 = 0";
};

// In the order in which they are converted.
constexpr TnDescricoes Gerais[] = {
    {1, "PLANOPADRAO", "DESCRCONTA", "Descrições Plano Contas Padrão...", "TIPOCONTA"},
    {2, "DRE", "DESCRCONTADRE", "Descrições Plano Contas DRE... ", "1"},
    {3, "HISTORICOCTB", "DESCRHISTCTB", "Descrições Históricos Padrão... "},
    {5, "PESSOA", "NOMEPESSOA;ENDERECOPESSOA;BAIRROENDERPESSOA;LOGRADPESSOA", "Descrições Fornecedores/Clientes... "},
    {13, "CARGO", "DESCRCARGO", "Descrições Cargos... "},
    {17, "OUTRAEMPRESA", "NOMEOUTEMP;ENDEROUTEMP;BAIRROOUTEMP;COMPLENDER", "Descrições Outras Empresas... "},
    {18, "SINDICATO", "NOMESIND;ENDERSIND;BAIRROSIND;COMPLENDER", "Descrições Sindicatos... "},
    {19, "TERCEIRO", "NOMETERC;ENDERTERC;BAIRROTERC;LOGRADTERC;COMPLENDER", "Descrições Terceiros... "},
    {20, "EVENTO", "DESCREVENTO", "Descrições Eventos... "},
    {21, "SITUACAO", "DESCRSIT", "Descrições Situações... "},
    {22, "ESCALA", "DESCRESCALA", "Descrições Escalas... "},
    {23, "HORARIO", "DESCRHORARIO", "Descrições Horários... "},
    {25, "FPRCONTA", "DESCRCONTA", "Descrições Caixa Plano... ", "TIPOCONTA"},
    {15, "FUNCPESSOA", "NOMEFUNC;ENDERFUNC;BAIRROFUNC;COMPLENDER", "Descrições Funcionários..."},
    {24, "PESSOAFINANCEIRO", "NOME;APELIDO", "Descrições Clientes..."},
    {24, "LOGRADORO", "NOMELOGRADORO", "Descrições Clientes..."},
    {24, "BAIRRO", "NOMEBAIRRO", "Descrições Clientes..."},
    {24, "TIPOLOGRADORO", "DSTIPOLOGRADORO", "Descrições Clientes..."},
    {24, "PESSOAENDERECO", "COMPLEMENTO", "Descrições Clientes...", "0", "PADRAO = '1'"},
};
// These run once for each company that was chosen, with CODIGOEMPRESA in the condition, so a table
// belongs here only if it has that column. Filtro isn't read for them.
constexpr TnDescricoes DasEmpresas[] = {
    {0, "PLANOESPEC", "DESCRCONTA", "Descrições Plano Contas Específico... ", "TIPOCONTA"},
    {Complementos, "LCTOCTB", "COMPLHIST", "Descrições Complemento Histórico Lançamentos..."},
    {6, "SOCIO", "NOMESOCIO;ENDERECOSOCIO;BAIRROENDERSOCIO", "Descrições Sócios..."},
    {7, "CENTROCUSTO", "DESCRCENTROCUSTO", "Descrições Centro Custo... ", "TIPOCENTROCUSTO"},
    {8, "GRUPOPRODUTO", "DESCRGRUPOPRODUTO", "Descrições Plano Conta Inventário... ", "TIPOGRUPOPRODUTO"},
    {9, "PRODUTO", "DESCRPRODUTO", "Descrições Artigos..."},
    {10, "EMPRESA", "NOMEEMPRESA", "Descrição Empresa..."},
    {11, "ESTAB", "NOMEESTAB;ENDERECOESTAB;COMPLENDERESTAB;BAIRROENDERESTAB", "Descrições Estab..."},
    {12, "CFOP", "DESCRCFOP", "Descrições Naturezas..."},
    {14, "DEPENDENTE", "NOMEDEPEND", "Descrições Dependentes..."},
    {16, "ORGANOGRAMA", "DESCRORGAN", "Descrições Organogramas..."},
};

// Only the usual format looks at the title flag: with foPadrao, a title row is converted as
// foMaiusculas and any other row as foPadrao. Other formats apply to both kinds alike.
QString Converter(const QString &texto, int64_t formato, bool titulo)
{
    using namespace nCaixaDasLetras;
    return ConverterCaixa(texto, formato == foPadrao && titulo ? foMaiusculas : formato);
}

class TnZovDPAlterarDescricao : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgExibir = true; }
    void ConfigurarCampo(TField *campo) override
    {
        TnDMPowerParam::ConfigurarCampo(campo);
        // Tied to pListaDescricao, since that field decides whether the dates matter: both are
        // enabled and required only when option 4 is in it.
        if (Trata(campo, "pListaDescricao"))
            for (const char *data : {"pDataInicial", "pDataFinal"})
                EdRequiredField(data, EdEnabledField(data, Escolhida(Complementos)));
    }

    void Executar() override
    {
        const bool porEmpresa = std::ranges::any_of(DasEmpresas, [this](const TnDescricoes &d) { return Escolhida(d.Opcao); })
            || Escolhida(15) || Escolhida(24);
        const QString empresas = Trim(Param("pCodigoEmpresa").AsString());
        if (porEmpresa && empresas.isEmpty())
            throw EnParam("pCodigoEmpresa", nZovSEmpresaNaoSelecionada);
        const TDateTime de = Param("pDataInicial").AsDate(), ate = Param("pDataFinal").AsDate();
        // Checked only for option 4, the one that uses the dates. An empty start fails, and so
        // does an end before the start; equal dates pass and cover a single day.
        if (Escolhida(Complementos) && (!de || ate < de)) {
            Msg(ntMsgConfirmacao, "Processo interrompido por falhas!");
            throw EnParam("pDataInicial", nCtbSValidarDataIncorreta);
        }
        if (Param("pTipoFormato").AsInteger() == 0)
            throw EnParam("pTipoFormato", "Selecione um tipo de formato válido para conversão dos textos.");

        // Run twice with the same tables and conditions: once with gravar false to count, once
        // with true to write. As both go through ConverterTabela, the number in the question comes
        // from the same comparison that decides what is written.
        const auto converter = [&](bool gravar) {
            int textos = 0;
            for (const TnDescricoes &descricoes : Gerais)
                textos += ConverterTabela(descricoes, descricoes.Filtro, gravar);
            for (const auto lidas = nZovManutencao::LerEmpresas(empresas); porEmpresa && !lidas->Eof(); lidas->Next())
                for (const TnDescricoes &descricoes : DasEmpresas)
                    textos +=
                        ConverterTabela(descricoes,
                                        QString("CODIGOEMPRESA = %1").arg(lidas->Fields(0).AsInteger())
                                            + (descricoes.Opcao == Complementos
                                                   ? QString(" and DATALCTOCTB between %1 and %2").arg(ValorParaSQL(de), ValorParaSQL(ate))
                                                   : ""),
                                        gravar);
            return textos;
        };
        const int textos = converter(false);
        if (textos == 0)
            return Msg(ntMsgInformacao, "Todos os textos escolhidos já têm este formato.");
        if (!ConfirmaSemVolta(
                QString("Textos a alterar: %1. Depois, ninguém pode voltar a como estavam.\r\nDeseja continuar?").arg(textos)))
            return;
        converter(true);
        nZovManutencao::PessoasMudaram();
        nZovManutencao::ProdutosMudaram();
        Msg(ntMsgConfirmacao, "Processo executado com sucesso!");
    }

private:
    // Compares whole items and not substrings: a list with 13 and 24 contains "13" but not "1".
    bool Escolhida(int opcao) const { return SepararNomes(Param("pListaDescricao").AsString()).contains(QString::number(opcao)); }

    /// How many texts change.
    int ConverterTabela(const TnDescricoes &descricoes, const QString &condicao, bool gravar)
    {
        if (!Escolhida(descricoes.Opcao))
            return 0;
        int alterados = 0;
        using TnHistorico = TnEscrituracaoDigitalEstruturaHistorico;
        const QString tabela = descricoes.Tabela;
        // Named objects, so that the state given to the table's three history triggers lasts to
        // the end of this function, past ApplyUpdates. As temporaries they would be gone before
        // the first row was read.
        const TnEstadoGatilho inclusao(TnHistorico::GerarNomeTriggerInsertHistorico(tabela), false),
            alteracao(TnHistorico::GerarNomeTriggerUpdateHistorico(tabela), false),
            exclusao(TnHistorico::GerarNomeTriggerDeleteHistorico(tabela), false);

        const QStringList colunas = SepararNomes(descricoes.Colunas), chave = nDMConexao.PegarChavePrimaria(tabela);
        // The key goes along so that each changed row can be found again when the edits are
        // applied. For BAIRRO the select reads its key, NOMEBAIRRO and "0 + 0 as EHTITULO"; for
        // PLANOPADRAO the flag is "TIPOCONTA + 0", which is 1 for a title.
        const auto linhas = ExecutarSQL(QString("select %1, %2 + 0 as EHTITULO from %3 where %4")
                                            .arg((chave + colunas).join(", "), descricoes.Titulo, tabela, condicao));
        const int64_t formato = Param("pTipoFormato").AsInteger();
        Progresso().ConfigurarProgressoTotal(*linhas, QString("Alterando ") + descricoes.Progresso);
        linhas->ForEach([&] {
            for (const QString &coluna : colunas) {
                TField &campo = (*linhas)[coluna];
                // A row is put into edit only when some text really differs, so rows already in
                // the format aren't written. The count is of texts: a PESSOA row with a new name
                // and a new address adds 2.
                if (const QString novo = Converter(campo.AsString(), formato, (*linhas)["EHTITULO"].AsInteger() == 1);
                    novo != campo.AsString()) {
                    linhas->Edit();
                    campo = novo;
                    ++alterados;
                }
            }
            linhas->CheckBrowseMode();
            Progresso().IncProgressoTotal();
        });
        // Leaving here drops the edits with the dataset, so nothing has reached the table.
        if (!gravar)
            return alterados;
        Progresso().SetTextoTotal("Aplicando as alterações no banco de dados...");
        if (linhas->ApplyUpdates() > 0)
            throw Exception(linhas->UltimoErro);
        return alterados;
    }
};
N_CLASSE(TnZovDPAlterarDescricao);

}
