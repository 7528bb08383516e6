/*
 * Counts orders, items, visits and returns by deadline, for the reseller or for one user. The
 * quick access totals are built as SQL text: GetContadorSQL turns a number into one counting
 * select, and GetTotaisAcessoRapido joins them into a single query. The Consulta functions count
 * for one chosen period, and those for orders and items collect keys in a set, because an order or
 * item can be reached both directly and through a sub-item. FCds, at the end, is a separate work
 * table shared by its create and destroy functions.
 */
#include "nCatSQL.h"
#include <set>

namespace nCatSfuncoes_U {
using namespace sql;

namespace {

enum TnPrazo { Pendente, Vencer, Hoje, Vencido };

TnPrazo Prazo(bool pendente, bool vencer, bool hoje, bool vencido)
{
    // The first flag that is set wins, in this order, and with none set the period is Pendente,
    // which puts no limit on the date.
    return pendente ? Pendente : vencer ? Vencer : hoje ? Hoje : vencido ? Vencido : Pendente;
}

QString NoPrazo(TnPrazo prazo, const QString &data)
{
    // Indexed by TnPrazo, so the order must follow the enum. Both ends of between count: on the
    // 10th, Vencer covers the 11th to the 15th.
    static const char *const comparacoes[] = {"", " between CURRENT_DATE + 1 and CURRENT_DATE + 5", " = CURRENT_DATE", " < CURRENT_DATE"};
    return prazo == Pendente ? QString() : " and " + data + comparacoes[prazo];
}

QString DoUsuario(bool porUsuario, const QString &alias) { return porUsuario ? " and " + Destino(alias) : QString(); }

QString ItemOuSubitem(bool porUsuario)
{
    // The or is left without brackets; callers must add them before joining it to other
    // conditions.
    return Revenda("I") + DoUsuario(porUsuario, "I") + " or " + Revenda("S") + DoUsuario(porUsuario, "S");
}

QString Ordens(TnPrazo prazo, bool porUsuario)
{
    // Joins can repeat an order once per item, hence the distinct. The test on I.STATUS sits in
    // the join and not in the where, so an open order whose items are all concluded still counts
    // through its own columns.
    return "count(distinct O.NUMEROOS) from ORDEMSERVICO O left join ORDEMSERVICOITEM I on I.NUMEROOS = O.NUMEROOS and I.STATUS <> 2"
        + UltimoSubitem + " where O.STATUSOS <> 2" + NoPrazo(prazo, "O.DATALIMITE") + " and (" + Origem("O") + DoUsuario(porUsuario, "O")
        + " or " + ItemOuSubitem(porUsuario) + ")";
}

QString Itens(TnPrazo prazo, bool porUsuario)
{
    // There is no distinct here, so the figure is right only while UltimoSubitem joins at most one
    // row to each item.
    return "count(I.NUMEROOS) from ORDEMSERVICOITEM I" + UltimoSubitem + " where I.STATUS <> 2" + NoPrazo(prazo, "I.DATALIMITE") + " and ("
        + ItemOuSubitem(porUsuario) + ")";
}

QString Visitas(TnPrazo prazo, bool porUsuario)
{
    // Type 1 is a return, which Retornos counts. The filter binds only to the item side of the or,
    // so a visit that qualifies by its own columns is counted whatever its items are.
    const QString semRetornos = prazo != Pendente && !porUsuario ? " and I.TIPOITEM <> 1 and I.RETORNADO = 0" : "";
    return "count(distinct V.NUMEROVISITA) from VISITA V left join VISITAITEM I on I.NUMEROVISITA = V.NUMEROVISITA where V.STATUS <> 2"
        + NoPrazo(prazo, "V.DATAVISITA") + " and (" + Origem("V") + DoUsuario(porUsuario, "V") + " or " + Revenda("I")
        + DoUsuario(porUsuario, "I") + semRetornos + ")";
}

QString Retornos(TnPrazo prazo, bool porUsuario)
{
    // Hoje leaves out what RetornoVencido already covers, so that one return isn't counted as both
    // due today and overdue.
    const QString noPrazo = prazo == Vencido ? " and " + RetornoVencido
        : prazo == Hoje                      ? NoPrazo(Hoje, "DATARETORNO") + " and not " + RetornoVencido
                                             : NoPrazo(prazo, "DATARETORNO");
    return "count(NUMEROVISITA) from VISITAITEM I where " + RetornoAberto + " and " + Revenda("I") + noPrazo + DoUsuario(porUsuario, "I");
}

QString Numerado(int numero, const QString &contagem) { return QString("select %1 enumerador, %2").arg(numero).arg(contagem); }

struct TnAchado {
    int64_t Revenda, Ordem, Item;
    // Ordering lets std::set hold these. It compares all three fields, so two entries are the same
    // only if Revenda matches as well.
    auto operator<=>(const TnAchado &) const = default;
};

std::vector<TnAchado> Achar(const QString &item, const QString &tabela, const QString &condicao)
{
    std::vector<TnAchado> achados;
    // The item may be a column or a constant such as "0" when only the order matters. Conditions
    // can name the table through the alias T.
    const QString comando = QString("select distinct CODIGOREVENDAORIGEM, NUMEROOS, %1 from %2 T where %3").arg(item, tabela, condicao);
    for (const auto linhas = ExecutarSQL(comando); !linhas->Eof(); linhas->Next())
        achados.push_back({linhas->Fields(0).AsInteger(), linhas->Fields(1).AsInteger(), linhas->Fields(2).AsInteger()});
    return achados;
}

std::vector<TnAchado> ItensAbertos(TnPrazo prazo, bool porUsuario)
{
    return Achar("NUMEROOSITEM", "ORDEMSERVICOITEM",
                 Revenda("T") + " and STATUS <> 2" + NoPrazo(prazo, "DATALIMITE") + DoUsuario(porUsuario, "T"));
}

/// The open items in the period that are reached through one of their sub-items.
std::vector<TnAchado> PelosSubitens(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario)
{
    // The sub-item query tests neither status nor date; both are read from the parent item below,
    // with further queries for each row found.
    std::vector<TnAchado> itens = Achar("NUMEROOSITEM", "ORDEMSERVICOSUBITEM", Revenda("T") + DoUsuario(porUsuario, "T"));
    std::erase_if(itens, [&](const TnAchado &a) {
        return ChecarOSItemConcluido(a.Ordem, a.Item) || !(pendente || ChecarDataLimite(a.Ordem, a.Item, vencer, hoje, vencido, false));
    });
    return itens;
}

}

QString GetContadorSQL(int numero)
{
    const int posicao = numero - 1;
    // Counting from 0, each block of eight is a period, each pair within it a kind of count, and
    // the odd one of a pair is limited to the user. Number 14 gives position 13: 13 / 8 = 1 is
    // Vencer, 13 % 8 / 2 = 2 is Visitas, and 13 % 2 = 1 means per user.
    return Numerado(numero, std::array{Ordens, Itens, Visitas, Retornos}.at(size_t(posicao % 8 / 2))(TnPrazo(posicao / 8), posicao % 2));
}

QString GetRetornoConsultaSQL(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario, int numero)
{
    return Numerado(numero, Retornos(Prazo(pendente, vencer, hoje, vencido), porUsuario));
}

std::unique_ptr<TnClientDataSet> GetTotaisAcessoRapido()
{
    QStringList contadores;
    // Four periods, four kinds and two scopes make 32. As every select carries its own number,
    // union can't merge two counters that have equal totals.
    for (int numero = 1; numero <= 32; ++numero)
        contadores << GetContadorSQL(numero);
    return ExecutarSQL(contadores.join(" union ") + " order by 1");
}

int64_t GetVisitaConsulta(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario)
{
    // The items are tested in a subquery, not a join, so a visit with several matching items is
    // still one row.
    return PegarQtdRegistro("VISITA V",
                            "V.STATUS <> 2 and (" + Origem("V") + " or V.NUMEROVISITA in (select NUMEROVISITA from VISITAITEM I where "
                                + Revenda("I") + "))" + NoPrazo(Prazo(pendente, vencer, hoje, vencido), "V.DATAVISITA")
                                + DoUsuario(porUsuario, "V"));
}

int64_t GetOSConsulta(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario)
{
    const TnPrazo prazo = Prazo(pendente, vencer, hoje, vencido);
    std::set<int64_t> ordens;
    // An item's own date doesn't bring its order into a dated period.
    const QString abertas = "STATUSOS <> 2" + NoPrazo(prazo, "DATALIMITE") + " and (" + Origem("T") + DoUsuario(porUsuario, "T")
        + " or NUMEROOS in (select I.NUMEROOS from ORDEMSERVICOITEM I where I.STATUS <> 2 and " + Revenda("I") + DoUsuario(porUsuario, "I")
        + "))";
    for (const TnAchado &a : Achar("0", "ORDEMSERVICO", abertas))
        ordens.insert(a.Ordem);
    for (const TnAchado &a : PelosSubitens(pendente, vencer, hoje, vencido, porUsuario))
        if (UsuarioPodeAcessarOSItem(a.Ordem, a.Item))
            ordens.insert(a.Ordem);
    return std::ssize(ordens);
}

int64_t GetOSItemConsulta(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario)
{
    std::set<TnAchado> itens;
    for (const TnAchado &a : ItensAbertos(Prazo(pendente, vencer, hoje, vencido), porUsuario))
        if (UsuarioPodeAcessarOSItem(a.Ordem, a.Item))
            itens.insert(a);
    for (const TnAchado &a : PelosSubitens(pendente, vencer, hoje, vencido, porUsuario))
        itens.insert(a);
    return std::ssize(itens);
}

bool ChecarDataLimite(int64_t ordem, int64_t item, bool vencer, bool hoje, bool vencido, bool ordemInteira)
{
    if (!CheckOrdemServicoItemExiste(ordem, item))
        return false;
    const QString falta = "DATALIMITE - CURRENT_DATE";
    // The difference is in days: negative is overdue, 0 is today. An item without a deadline gives
    // null and belongs to no period, which the null test below makes sure of.
    const Variant lido = ordemInteira ? PegarValorCampo("ORDEMSERVICOITEM", falta, DaOrdem, {ordem})
                                      : PegarValorCampo("ORDEMSERVICOITEM", falta, DoItem, {ordem, item});
    const int64_t dias = lido.AsInteger();
    return !lido.IsNull() && ((vencer && dias > 0 && dias < 5) || (hoje && dias == 0) || (vencido && dias < 0));
}

std::unique_ptr<TnClientDataSet> FCds;

void CriarClientDataSet(int campos)
{
    // An existing data set is kept as it is and campos is ignored, so a different number of
    // columns needs DestruirClientDataSet first.
    if (FCds)
        return;
    FCds = std::make_unique<TnClientDataSet>();
    QStringList nomes;
    for (int i = 0; i < campos; ++i) {
        nomes << QString("Field%1").arg(i);
        FCds->FieldDefs.push_back({nomes.last(), ftLargeint});
    }
    FCds->CreateDataSet();
    // All columns form the index, from left to right: with campos = 3 it is
    // "Field0;Field1;Field2".
    FCds->SetIndexFieldNames(nomes.join(";"));
}

void DestruirClientDataSet() { FCds.reset(); }

}
