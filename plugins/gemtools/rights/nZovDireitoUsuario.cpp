/*
 * Puts rights that have no menu entry of their own among the actions, so that they can be granted
 * like the others, and answers for one of them.
 */
#include "nZovDireitoUsuario.h"
#include "nDireitoUsuario.h"
#include "nKofPermissoes.h"

void nZovDoGerarPrincAction(TnActionList &acoes)
{
    constexpr const char *Outros = "800 Outros", *Importador = "800 Outros\\Importador e Exportador Padrão";
    constexpr struct {
        const char *Category, *Caption, *Name;
        int Index;
    } direitos[] = {
        {Importador, "Executar", "dirnXchgtool", 1},
        {Importador, "Importar", "dirnXchgtoolImp", 2},
        {Importador, "Exportar", "dirnXchgtoolExp", 3},
        {Importador, "Limpar Tabelas", "dirnXchgtoolLim", 4},
        {Outros, "Gerador de Relatórios", "dirnReport", 2},
        {Outros, "Executor de Comandos SQL (nSQL)", "dirnnSQL", 3},
        {"01 Cadastros\\100 Gerais\\Segmentação de Clientes", "Visualizar Classificação de Segmentação das Empresas e Clientes?",
         "VisualizarSegmentacaoCliente", 120},
    };
    // The inherited rights are added first, and the table above follows in its own order.
    TnKofPermissoes::nKofDoGerarPrincAction(acoes);
    for (const auto &direito : direitos)
        acoes.Add({.Category = direito.Category, .Caption = direito.Caption, .Name = direito.Name, .MenuIndex = direito.Index});
}

// The name has to match the entry in the table above. Any answer but "8", an empty one included,
// means no.
bool PodeVisualizarSegmentacao() { return DireitoUsuario().PegarDireito("VisualizarSegmentacaoCliente") == "8"; }
