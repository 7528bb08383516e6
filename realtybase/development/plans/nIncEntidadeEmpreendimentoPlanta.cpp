/*
 * Loads a development's plans, its units and the marks that place units on plans, and stores the
 * marks again. Carregar fills the lists in a fixed order, because marks point to loaded plans and
 * units, and both of these point back to their marks. AdicionarMarcacao and RemoverMarcacao keep
 * the three sides in step and change memory only. PersistirBanco then replaces the stored marks,
 * but spares those that couldn't be loaded.
 */
#include "nIncEntidadeEmpreendimentoPlanta.h"
#include "nDMPowerParam.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace zIriTipos;

namespace nIncEntidadeEmpreendimentoPlanta {

namespace {

// Dica opens the hint of a unit, while Descricao and Cor label its share in the statistics.
struct TnSituacao {
    TImovelStatus Status;
    const char *Descricao, *Dica;
    int Cor;
};
// The statistics follow this order. A status that isn't listed here is counted nowhere and leaves
// the first line of the hint empty.
constexpr TnSituacao Situacoes[] = {{tisVenda, "À Venda", "Disponível para Negociação ", 0x0000FF},
                                    {tisVendido, "Vendido", "Vendido ", 0xFF0000},
                                    {tisCancelado, "Cancelado", "Cancelado Verificar Disponibilidade ", 0x008000},
                                    {tisReservado, "Reservado", "Reservado Verificar Disponibilidade ", 0x00FFFF}};

// DaPlanta is built from DoEmpreendimento when the program starts, so it has to stay below it.
const QString Marcas = "EMPREENDIMENTOPLANTAMARCACAO", DoEmpreendimento = "CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND";
const QString DaPlanta = DoEmpreendimento + " and CODIGOPLANTA = :PLANTA";

}

// The situation comes first, then an empty line and the unit with its kind. The lines after that
// appear only where there is something to show: blank texts and areas of 0 are left out.
QString TnImovel::MontarDescrImovelHint() const
{
    const auto situacao = std::ranges::find(Situacoes, STATUSESTRUTURA, &TnSituacao::Status);
    QStringList linhas{situacao != std::end(Situacoes) ? situacao->Dica : "", "",
                       "Imóvel " + QString::number(CODIGOIMOVEL) + " - " + DSTPIMOVEL};
    if (!Trim(DESCRESTRUTURA).isEmpty())
        linhas << "Estrutura: " + DESCRESTRUTURA;
    if (!Trim(COMPLEMENTOIMOVEL).isEmpty())
        linhas << "Complemento: " + COMPLEMENTOIMOVEL;
    if (TOTALMQUADRADO > 0)
        linhas << "Total m²: " + FormatFloat("0.######", TOTALMQUADRADO);
    if (TOTALMUTIL > 0)
        linhas << "Total m² Útil: " + FormatFloat("0.######", TOTALMUTIL);
    return linhas.join("\r\n");
}

QString TnImovel::MontarDescrImovel() const
{
    // All texts go into one arg call, so a "%1" inside an address isn't taken for a placeholder.
    return QString("Imóvel Tipo %1, %2 %3, %4, %5").arg(DSTPIMOVEL, DSTIPOLOGRADORO, NOMELOGRADORO, NRENDERECO, NOMEBAIRRO);
}

// The query must take exactly two values, office and development, in this order. Without a
// Processo a local progress object stands in, so the loop needs no checks, and the guard hides the
// progress even when reading a row raises.
template <class Leitura> void TnDadosPlantasEmpreendimento::Ler(const char *andamento, const QString &sql, Leitura leitura)
{
    const auto linhas = ExecutarSQL(sql, {CodigoEscrit, CodigoEmpreend});
    TnFraProgresso oculto, &progresso = Processo ? Processo->Progresso() : oculto;
    const auto esconder = qScopeGuard([&] { progresso.SetProgressoVisivel(0); });
    progresso.SetProgressoVisivel(2);
    progresso.ConfigurarProgressoTotal(*linhas, andamento);
    for (; !linhas->Eof(); linhas->Next()) {
        progresso.IncProgressoTotal();
        leitura(*linhas);
    }
}

// Marks are cleared first because they hold addresses of plans and units. For the same reason
// plans and units are loaded before the marks, and neither list may change while marks exist. The
// statistics count the loaded units, so they come after these.
void TnDadosPlantasEmpreendimento::Carregar()
{
    Marcacoes.clear();
    Plantas.clear();
    Imoveis.clear();
    EstatisticaStatusArray.clear();
    ignoradas.clear();
    CarregarPlantas();
    CarregarImoveis();
    CarregarMarcacoes();
    CarregarEstatistica();
}

void TnDadosPlantasEmpreendimento::CarregarPlantas()
{
    Ler("Carregando plantas...",
        "select P.*, E.NOMEEMPRE from EMPREENDIMENTOPLANTA P join EMPREENDIMENTO E on E.CODIGOESCRIT = P.CODIGOESCRIT "
        "and E.CODIGOEMPREEND = P.CODIGOEMPREEND where P.CODIGOESCRIT = :ESCRIT and P.CODIGOEMPREEND = :EMPREEND order by P.CODIGOPLANTA",
        [this](const TnClientDataSet &p) {
            Plantas.push_back({CodigoEscrit, CodigoEmpreend, p["NOMEEMPRE"].AsString(), p["CODIGOPLANTA"].AsInteger(),
                               p["FOTOGRANDE"].AsBytes(), p["COMENTARIO"].AsString()});
        });
}

void TnDadosPlantasEmpreendimento::CarregarImoveis()
{
    // The status is the one with the highest SEQ. The inner joins leave out a unit that has no
    // status or whose address lacks one of the four required texts, while a unit without areas
    // stays. The address brings its own COMPLEMENTO through E.*, so the unit's is renamed to
    // COMPLEMENTOIMOVEL.
    constexpr char Unidades[] = R"(
        select I.CODIGOIMOVEL, I.NRENDERECO, I.DESCRESTRUTURA, I.COMPLEMENTO COMPLEMENTOIMOVEL, T.DSTPIMOVEL, S.STATUSESTRUTURA,
            A.TIPOTERRENO, A.TOTALMCONSTRUIDO, A.TOTALMQUADRADO, A.TOTALMUTIL, E.*,
            (select count(*) from EMPREENDIMENTOPLANTAMARCACAO M
             where M.CODIGOESCRIT = I.CODIGOESCRIT and M.CODIGOEMPREEND = I.CODIGOEMPREEND and M.CODIGOIMOVEL = I.CODIGOIMOVEL) MARCACOES
        from IMOVEL I
            join TPIMOVEL T on T.CODIGOTPIMOVEL = I.CODIGOTPIMOVEL
            join IMOVELSTATUS S on S.CODIGOESCRIT = I.CODIGOESCRIT and S.CODIGOIMOVEL = I.CODIGOIMOVEL
                and S.SEQ = (select max(U.SEQ) from IMOVELSTATUS U where U.CODIGOESCRIT = I.CODIGOESCRIT and U.CODIGOIMOVEL = I.CODIGOIMOVEL)
            join VENDERECO E on E.CODIGOENDERECO = I.CODIGOENDERECO and E.DSTIPOLOGRADORO is not null
                and E.NOMELOGRADORO is not null and E.NOMEBAIRRO is not null and E.NOMEMUNIC is not null
            left join IMOVELAREA A on A.CODIGOESCRIT = I.CODIGOESCRIT and A.CODIGOIMOVEL = I.CODIGOIMOVEL
        where I.CODIGOESCRIT = :ESCRIT and I.CODIGOEMPREEND = :EMPREEND order by I.CODIGOIMOVEL)";
    Ler("Carregando imóveis...", Unidades, [this](const TnClientDataSet &i) {
        const auto texto = [&](const char *coluna) { return i[coluna].AsString(); };
        Imoveis.push_back({i["CODIGOIMOVEL"].AsInteger(), texto("NRENDERECO"), texto("DESCRESTRUTURA"), texto("DSTPIMOVEL"),
                           TImovelStatus(i["STATUSESTRUTURA"].AsInteger()), int(i["TIPOTERRENO"].AsInteger()),
                           i["TOTALMCONSTRUIDO"].AsFloat(), i["TOTALMQUADRADO"].AsFloat(), i["TOTALMUTIL"].AsFloat(),
                           texto("DSTIPOLOGRADORO"), texto("NOMELOGRADORO"), texto("CEP"), texto("COMPLEMENTO"), texto("COMPLEMENTOIMOVEL"),
                           texto("NOMEBAIRRO"), texto("NOMEMUNIC"), texto("SIGLAESTADO"), i["MARCACOES"].AsInteger()});
    });
}

void TnDadosPlantasEmpreendimento::CarregarMarcacoes()
{
    Ler("Carregando marcações...", "select * from " + Marcas + " where " + DoEmpreendimento + " order by CODIGOPLANTA, CODIGOMARCACAO",
        [this](const TnClientDataSet &m) {
            const int64_t planta = m["CODIGOPLANTA"].AsInteger(), codigo = m["CODIGOMARCACAO"].AsInteger();
            // A mark whose plan or unit wasn't loaded can't be shown. Its key is remembered so
            // that PersistirBanco doesn't delete it.
            if (TnPlantaMarcacao *marcacao =
                    AdicionarMarcacao(planta, m["CODIGOIMOVEL"].AsInteger(), m["VALORX"].AsInteger(), m["VALORY"].AsInteger()))
                marcacao->CODIGOMARCACAO = codigo;
            else
                ignoradas.emplace(planta, codigo);
        });
}

void TnDadosPlantasEmpreendimento::CarregarEstatistica()
{
    if (Processo)
        Processo->Progresso().MostrarTexto("Carregando dados do gráfico...");
    // Each status gets an entry, even with no units: three units for sale and two sold give 3, 2,
    // 0, 0.
    for (const TnSituacao &s : Situacoes)
        EstatisticaStatusArray.push_back({double(std::ranges::count(Imoveis, s.Status, &TnImovel::STATUSESTRUTURA)), s.Descricao, s.Cor});
}

// Answers null, and adds nothing, when the plan or the unit isn't loaded. A new mark has the code
// 0 until CarregarMarcacoes or PersistirBanco sets it.
TnPlantaMarcacao *TnDadosPlantasEmpreendimento::AdicionarMarcacao(int64_t planta, int64_t imovel, int64_t x, int64_t y)
{
    const auto aPlanta = std::ranges::find(Plantas, planta, &TnEmpreendimentoPlanta::CODIGOPLANTA);
    const auto oImovel = std::ranges::find(Imoveis, imovel, &TnImovel::CODIGOIMOVEL);
    if (aPlanta == Plantas.end() || oImovel == Imoveis.end())
        return nullptr;
    // The address handed to plan and unit stays valid while other marks are added or removed, as
    // Marcacoes is a linked list.
    TnPlantaMarcacao *marcacao = &Marcacoes.emplace_back(TnPlantaMarcacao{&*aPlanta, 0, &*oImovel, x, y});
    aPlanta->Marcacoes.push_back(marcacao);
    oImovel->Marcacoes.push_back(marcacao);
    return marcacao;
}

// The order matters: plan and unit are reached through the mark, so it is destroyed last. The
// caller's pointer is invalid afterwards.
void TnDadosPlantasEmpreendimento::RemoverMarcacao(TnPlantaMarcacao *marcacao)
{
    std::erase(marcacao->Imovel->Marcacoes, marcacao);
    std::erase(marcacao->Planta->Marcacoes, marcacao);
    // Compares addresses, so another mark with the same unit and position survives.
    Marcacoes.remove_if([&](const TnPlantaMarcacao &outra) { return &outra == marcacao; });
}

// Deletes and inserts in one transaction; if anything raises before the commit, the stored marks
// stay as they were.
void TnDadosPlantasEmpreendimento::PersistirBanco()
{
    TnTransacao transacao;
    QString aSubstituir = DoEmpreendimento;
    // Each ignored mark is exempted by its key: plan 2 with mark 5 adds "and not (CODIGOPLANTA = 2
    // and CODIGOMARCACAO = 5)" to the deletion.
    for (const auto &[planta, codigo] : ignoradas)
        aSubstituir += QString(" and not (CODIGOPLANTA = %1 and CODIGOMARCACAO = %2)").arg(planta).arg(codigo);
    LimpaRegistro(Marcas, aSubstituir, {CodigoEscrit, CodigoEmpreend});
    for (TnPlantaMarcacao &m : Marcacoes) {
        const TnEmpreendimentoPlanta &p = *m.Planta;
        // Marks are numbered anew for each plan, so a code may differ from the one that was
        // loaded. This looks at the rows now in the table, so it has to follow the deletion, and
        // each insert has to precede the next mark's numbering.
        m.CODIGOMARCACAO = PegarProximoCodigo(Marcas, "CODIGOMARCACAO", DaPlanta, {p.CODIGOESCRIT, p.CODIGOEMPREEND, p.CODIGOPLANTA});
        InsertRegistro(Marcas, "CODIGOESCRIT, CODIGOEMPREEND, CODIGOPLANTA, CODIGOMARCACAO, CODIGOIMOVEL, VALORX, VALORY",
                       {p.CODIGOESCRIT, p.CODIGOEMPREEND, p.CODIGOPLANTA, m.CODIGOMARCACAO, m.Imovel->CODIGOIMOVEL, m.VALORX, m.VALORY});
    }
    transacao.Commit();
}

}
