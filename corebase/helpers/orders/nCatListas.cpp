/*
 * Holds the fixed lists of the service desk and turns them into text for choice controls or into
 * the description of one code. Linhas and Descricao are templates that work on any table whose
 * rows have Descricao and Codigo, which lets the small public functions differ only in the table
 * they pass. The remaining functions read names and lists of codes from the database, and mostly
 * give an empty text when there is nothing to find.
 */
#include "nCatListas.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nCatSfuncoes_U {

const std::array<TnStatusRec, 3> STATUS_LISTA{{{"Pendente", 0, true}, {"Execução", 1, false}, {"Concluída", 2, true}}};
const std::array<TnTipoAtendimentoRec, 8> TIPOATENDIMENTO_LISTA{{
    {"Chat", "C", true},
    {"Email", "E", true},
    {"Messenger", "M", true},
    {"Ordem de Serviço", "O", false},
    {"Telefone", "T", true},
    {"Vnc", "V", true},
    {"Visita - Atendimento", "L", true},
    {"Visita - Contato Comercial", "A", true},
}};
const std::array<TnStatusAtendimentoRec, 4> STATUSATENDIMENTO_LISTA{
    {{"Esperando", "E"}, {"Transferido", "T"}, {"Ativo", "A"}, {"Concluído", "C"}}};
const std::array<TnResponsavelRec, 3> RESPONSAVEL_LISTA{{{"Cliente", 0}, {"Pirel", 1}, {"Revenda", 2}}};
const std::array<TnProdutoRec, 5> PRODUTO_LISTA{
    {{"Serviços", 1}, {"Mirvane Tributário", 2}, {"Mirvane Vyk", 3}, {"Mirvane Empresarial", 4}, {"Mirvane Imobiliario", 5}}};
// Rows stand in list order, not by code. GetNomeSetorJqx searches by Codigo, the number in each
// row, so moving a row is harmless but changing its number isn't.
const std::array<TnSetorRec, 12> SETOR_LISTA{{
    {"Suporte", "Solicita Suporte Tècnico ou Especializado", 2, true, true},
    {"Análise de Execução", "Desenvolvedor análisa e compreende a tarefa", 14, true, true},
    {"Planejamento", "Planejamento da versão", 15, true, true},
    {"Programação", "Solicita Procedimentos de Programação", 4, true, true},
    {"Teste", "Solicita Procedimentos de Testes", 6, true, true},
    {"Concluído", "Encerra a Tarefa", 7, false, true},
    {"Aguarda Teste Final", "Marca a tarefa gerada na versão", 13, true, true},
    {"Retorno", "Retorna ao Usuário Anterior com Comentários", 8, true, true},
    {"Falha", "Retorna ao Usuário Anterior como Falha", 9, true, true},
    {"Teste Final", "Registra o Usuário que fez Teste Final", 10, true, true},
    {"Arquivada", "Finaliza a tarefa para arquivamento", 11, false, false},
    {"Duplicada", "Finaliza a tarefa em duplicidade", 12, false, false},
}};

namespace {

QString Linhas(const auto &tabela, bool todos = true)
{
    QString lista;
    for (const auto &item : tabela) {
        if constexpr (requires { item.Selecionavel; })
            if (!todos && !item.Selecionavel)
                continue;
        Add(lista, QString(item.Descricao) + "=" + Variant(item.Codigo).AsString(), "\r\n");
    }
    return lista;
}

// Codigo may be a number or a letter, as long as it compares with the type passed in. An unknown
// code gives an empty text, not an error.
QString Descricao(const auto &tabela, const auto &codigo)
{
    for (const auto &item : tabela)
        if (codigo == item.Codigo)
            return item.Descricao;
    return {};
}

QString Codigos(const QString &sql, const VariantList &valores = {})
{
    QString lista;
    // The order is added here, so the statement passed in must not end with an order by of its
    // own. Codes come out joined by commas, such as "3,8,12".
    for (const auto linhas = ExecutarSQL(sql + " order by 1", valores); !linhas->Eof(); linhas->Next())
        Add(lista, linhas->Fields(0).AsString(), ",");
    return lista;
}

}

QString GetStatusLista(bool todos) { return Linhas(STATUS_LISTA, todos); }
QString GetTipoAtendimentoLista(bool todos) { return Linhas(TIPOATENDIMENTO_LISTA, todos); }
QString GetStatusListaAtendimento() { return Linhas(STATUSATENDIMENTO_LISTA); }
QString GetResponsavelLista() { return Linhas(RESPONSAVEL_LISTA); }
QString GetProdutoLista() { return Linhas(PRODUTO_LISTA); }

QString GetDescricaoStatus(int64_t codigo) { return Descricao(STATUS_LISTA, codigo); }
QString GetDescricaoTipoAtendimento(const QString &letra) { return Descricao(TIPOATENDIMENTO_LISTA, letra); }
QString GetDescricaoStatusAtendimento(const QString &letra) { return Descricao(STATUSATENDIMENTO_LISTA, letra); }
QString GetDescricaoResponsavel(int64_t codigo) { return Descricao(RESPONSAVEL_LISTA, codigo); }
QString GetProdutoDescricao(int64_t codigo) { return Descricao(PRODUTO_LISTA, codigo); }

QString GetNomeSetorJqx(int64_t codigo)
{
    const auto setor = std::ranges::find(SETOR_LISTA, codigo, &TnSetorRec::Codigo);
    return setor == SETOR_LISTA.end() ? "" : setor->Nome;
}

// The position in the list is the type. Type 0 is blank, and value() also gives an empty text for
// a number outside the list, where [] would not be allowed.
QString GetTipoVisitaItem(int64_t tipo) { return QStringList{"", "Retorno", "Venda", "Fatuamento"}.value(tipo); }

QString GetDiaSemana(TDateTime data)
{
    // DayOfWeek counts from 1 for Sunday, so 1 is taken off: Wednesday is 4 and reads position 3,
    // "Quarta".
    return std::array{"Domingo", "Segunda", "Terça", "Quarta", "Quinta", "Sexta", "Sábado"}[size_t(DayOfWeek(data) - 1)];
}

Variant GetValorCampo(const QString &campoChave, int64_t codigo, const QString &tabela, const QString &campo)
{
    // Code 0 means that nothing is chosen, and skips the query. The three names become part of the
    // SQL text, and only codigo travels as a parameter.
    const Variant valor = codigo == 0 ? Variant() : PegarValorCampo(tabela, campo, campoChave + " = :CODIGO", {codigo});
    // Null becomes an empty text, so a caller can't tell an empty field from a missing record.
    return valor.IsNull() ? Variant("") : valor;
}

QString GetNomeUsuario(int64_t codigo)
{
    // The administrator's code is 0, and he has a name too.
    return PegarValorCampo("USUARIO", "NOMEUSUARIO", "CODIGOUSUARIO = :CODIGO", {codigo}).AsString();
}

QString GetRazaoSocialCliente(int64_t codigo) { return GetValorCampo("CODIGOCLIENTE", codigo, "CLIENTE", "RAZAOSOCIALCLIENTE").AsString(); }
QString GetNomeRevenda(int64_t codigo) { return GetValorCampo("CODIGOREVENDA", codigo, "PERREVENDA", "NOMEREVENDA").AsString(); }

QString GetUsuarioLista(int64_t revenda)
{
    // A database without this column doesn't tie users to resellers, so the list is empty and no
    // query fails.
    if (!TabelaCampoExiste("USUARIO", "CODIGOREVENDA"))
        return {};
    return Codigos("select CODIGOUSUARIO from USUARIO where CODIGOREVENDA = :REVENDA", {revenda});
}

QString GetLocalizacaoEsternoLista() { return Codigos("select CODIGOLOCALIZACAO from LOCALIZACAO where TIPOLOCALIZACAO = 2"); }

}
