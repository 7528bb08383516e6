/*
 * Turns the stored items of a payroll calculation into lines of text that explain an event.
 * PegarDescrEvento finds the event's item, moves to an unused average if one is asked for and
 * found, and joins the texts of bases, reference and value. DoFim finds these three by counting
 * from the end, so nothing may be added after them under an event.
 */
#include "nFpaDMMemoriaCalculo_U.h"
#include "nUtilitarios.h"

namespace nFpaDMMemoriaCalculo_U {

TnFpaDMMemoriaCalculo &MemCalc() { return TnSingleton<TnFpaDMMemoriaCalculo>::GetInstance(); }
void DestroyMemCalc() { TnSingleton<TnFpaDMMemoriaCalculo>::ReleaseInstance(); }

/// "Valores (Tipo 2)" is the group "Valores".
static QString Titulo(const QString &descricao)
{
    // In "Valores (Tipo 2)" the index is 8 and the first 7 characters stay, which drops the space
    // too.
    const qsizetype tipo = descricao.indexOf("(Tipo");
    return tipo > 0 ? descricao.left(tipo - 1) : descricao;
}

void TnFpaDMMemoriaCalculo::LimparMemCalculo()
{
    TnDMMemoriaCalculo::LimparMemCalculo();
    // Sets all the ids back to 0 through the base struct, so an id added there needs no line here.
    static_cast<TnFpaItensMemoria &>(*this) = {};
    MemCalcMedias.clear();
}

QString TnFpaDMMemoriaCalculo::MontarDescricaoMemoriaNaoUtilizada(int meses) { return QString("Não utilizada - Meses: %1").arg(meses); }

int64_t TnFpaDMMemoriaCalculo::ApontarMediaPeloDivisor(int64_t id, int meses)
{
    const std::vector<TnItem> itens = Itens(id);
    // The whole text is compared, so the item must have been written with the same wording and
    // number of months.
    const auto media = std::ranges::find(itens, MontarDescricaoMemoriaNaoUtilizada(meses), &TnItem::DS);
    return meses > 0 && media != itens.end() ? media->ID : Nenhum;
}

int64_t TnFpaDMMemoriaCalculo::DoFim(int64_t id, size_t posicao)
{
    const std::vector<TnItem> itens = Itens(id);
    // posicao counts from 1: of five items, 3 gives index 2.
    return posicao <= itens.size() ? itens[itens.size() - posicao].ID : Nenhum;
}

QStringList TnFpaDMMemoriaCalculo::ComTitulo(const QString &titulo, int64_t id, int64_t filtro)
{
    const QStringList linhas = PegarLinhasID(id, 1, filtro);
    return linhas.isEmpty() ? linhas : QStringList{titulo} + linhas;
}

QStringList TnFpaDMMemoriaCalculo::PegarDescrEvento(int64_t evento, int64_t filtro, int mesesMediaNaoUtilizadas)
{
    int64_t id = GetIDByCodigo(evento, 1);
    if (const int64_t media = ApontarMediaPeloDivisor(id, mesesMediaNaoUtilizadas); media != Nenhum)
        id = media;
    return PegarDescrBase(id, filtro) + PegarDescrReferencia(id, filtro) + PegarDescrValor(id, filtro);
}

QStringList TnFpaDMMemoriaCalculo::PegarDescrBase(int64_t id, int64_t filtro)
{
    const int64_t bases = DoFim(id, 3);
    QStringList linhas = QStringList{"Bases de Cálculo para Médias"} + PegarDescrValores(bases, filtro);
    for (const TnItem &item : Itens(bases))
        if (const QStringList medias = item.DS.contains("Médias") ? PegarItensMedia(item.ID, filtro) : QStringList(); !medias.isEmpty())
            linhas << Titulo(item.DS) << medias;
    return linhas;
}

QStringList TnFpaDMMemoriaCalculo::PegarDescrValores(int64_t id, int64_t filtro)
{
    QStringList linhas;
    for (const TnItem &item : Itens(id))
        if (item.DS.contains("Valores")) // under a filter the sum of all would mislead
            linhas << ComTitulo(filtro > 0 ? Titulo(item.DS) : Titulo(item.DS) + ": " + item.VLR, item.ID, filtro);
    return linhas;
}

QStringList TnFpaDMMemoriaCalculo::PegarItensMedia(int64_t id, int64_t filtro)
{
    QStringList medias;
    // Of the item's last line the part from "Cálculo :" on is shown, or all of it where that is
    // missing.
    for (const TnItem &item : Itens(id))
        if (const QStringList linhas = PegarLinhasID(item.ID, 1, filtro); !linhas.isEmpty())
            medias << "  " + item.DS + ": " + linhas.last().mid(std::max<qsizetype>(linhas.last().indexOf("Cálculo :"), 0));
    return medias;
}

}
