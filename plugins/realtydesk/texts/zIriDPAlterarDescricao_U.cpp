/*
 * Converts the letter case of names and notes in the registries that a person picks. Executar goes
 * through the chosen registries twice with the same code: once to count the texts that would
 * change, and, after the person has confirmed that number, once more to write them. Alterar does
 * the work for one registry, editing the selected rows in memory and sending them to the database
 * only in the second pass.
 */
#include "nDMPowerParam.h"
#include "nCaixaDasLetras.h"
#include "nConfirma.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace zIriDPAlterarDescricao_U {
namespace {

/// A registry's number is its position here.
constexpr struct TnCadastro {
    // Textos is selected ahead of Chave, so a row's first fields are the ones to convert and its
    // key comes after them. Moving an entry changes which table a given number in pListaDescricao
    // selects.
    const char *Caption, *Tabela, *Chave, *Textos;
    bool DosDoisProdutos = false;
} Cadastros[] = {
    {"Agências Bancárias", "AGENCIABANC", "CODIGOAGENCIABANC", "NOMEAGENCIA"},
    {"Lançamentos Variáveis", "LCTOFIXO", "CODIGOESCRIT, CODIGOIMOVEL, SEQ", "OBS"},
    {"Lançamentos Programados", "LCTOPROGRAMADO", "CODIGOESCRIT, CODIGOIMOVEL, SEQ", "OBS"},
    {"Empreendimentos", "EMPREENDIMENTO", "CODIGOESCRIT, CODIGOEMPREEND", "NOMEEMPRE"},
    {"Tipos Logradouros", "TIPOLOGRADORO", "CODIGOTIPOLOGRADORO", "DSTIPOLOGRADORO", true},
    {"Logradouros", "LOGRADORO", "CODIGOLOGRADORO", "NOMELOGRADORO", true},
    {"Bairros", "BAIRRO", "CODIGOBAIRRO", "NOMEBAIRRO", true},
    {"Pessoas", "PESSOAFINANCEIRO", "CODIGOPESSOAFIN", "NOME, APELIDO", true},
    {"Pessoas - Endereço", "PESSOAENDERECO", "CODIGOPESSOAFIN, SEQ", "NOMEEMPRESA", true},
    {"Pessoas - Dados Pessoa Física", "PESSOAFISICA", "CODIGOPESSOAFIN", "NOMEMAE, NOMEPAI"},
    {"Pessoas - Referências", "PESSOAREFERENCIA", "CODIGOPESSOAFIN, SEQ", "DSREFERENCIA"},
};

}

/// Gives the names and notes of some registries one letter case. Each registry is written whole or not at all, and stays so
/// when a later one fails.
class TnMobDPAlterarDescricao : public TnDMPowerParam {
public:
    void DataModuleCreate() override
    {
        TnDMPowerParam::DataModuleCreate();
        MsgExibir = true;
        // The value offered is the position in the whole table, even when entries are left out:
        // for product 0 the first one offered is "Tipos Logradouros", with the value 4 and not 0.
        for (size_t i = 0; i < std::size(Cadastros); ++i)
            if (PegarProduto() != 0 || Cadastros[i].DosDoisProdutos)
                PegarDefinicao("pListaDescricao").NomesValores.emplace_back(Cadastros[i].Caption, QString::number(i));
    }

    void Executar() override
    {
        TnDMPowerParam::Executar();
        const int64_t formato = Param("pTipoFormato").AsInteger();
        if (formato == 0)
            throw EnParam("pTipoFormato", "Selecione um tipo de formato válido para conversão dos textos.");
        // Each call selects the rows again, so the writing pass converts what is stored once the
        // person has answered, not what was counted before.
        const auto alterar = [&](bool gravar) {
            int textos = 0;
            // Text that isn't a number becomes -1, which as size_t is larger than any position, so
            // the one bound check skips it together with numbers past the end.
            for (const QString &numero : SepararNomes(Param("pListaDescricao").AsString()))
                if (const auto cadastro = size_t(VarToIntDef(numero, -1)); cadastro < std::size(Cadastros))
                    textos += Alterar(Cadastros[cadastro], formato, gravar);
            return textos;
        };
        if (const int textos = alterar(false); textos == 0) {
            Msg(ntMsgInformacao, "Todos os textos escolhidos já têm este formato.");
        } else if (ConfirmaSemVolta(
                       QString("Textos a alterar: %1. Depois, ninguém pode voltar a como estavam.\r\nDeseja continuar?").arg(textos))) {
            alterar(true);
            Msg(ntMsgConfirmacao, "Dados atualizados com sucesso!");
        }
    }

private:
    /// How many texts change.
    int Alterar(const TnCadastro &cadastro, int64_t formato, bool gravar)
    {
        int alterados = 0;
        const auto linhas = ExecutarSQL(QString("select %1, %2 from %3").arg(cadastro.Textos, cadastro.Chave, cadastro.Tabela));
        // "NOME, APELIDO" has one comma and gives 2: fields 0 and 1 are converted, and the key
        // from field 2 on is left alone.
        const int textos = int(QString(cadastro.Textos).count(u',')) + 1;
        Progresso().ConfigurarProgressoTotal(*linhas, QString("Alterando %1..").arg(cadastro.Caption));
        linhas->ForEach([&] {
            for (int i = 0; i < textos; ++i) {
                TField &campo = linhas->Fields(i);
                // Comparing first keeps unchanged rows out of the update and the count, and keeps
                // a null, which reads as empty, from being written as an empty text.
                if (const QString novo = nCaixaDasLetras::ConverterCaixa(campo.AsString(), formato); novo != campo.AsString()) {
                    linhas->Edit();
                    campo = novo;
                    ++alterados;
                }
            }
            linhas->Post();
            Progresso().IncProgressoTotal();
        });
        // The counting pass stops here: its edits exist only in linhas and are dropped with it.
        if (!gravar)
            return alterados;
        Progresso().MostrarTexto("Aplicando as alterações no banco de dados...");
        // No error is tolerated. The exception also leaves the loop in Executar, so the registries
        // that follow aren't touched.
        if (linhas->ApplyUpdates(0) > 0)
            throw Exception(linhas->UltimoErro);
        return alterados;
    }
};

N_CLASSE(TnMobDPAlterarDescricao);

}
