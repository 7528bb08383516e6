#include "nDrelmAPIControleTotalizador_U.h"
#include "nExcecoes.h"
#include "nFormulario.h"
#include "nPrograma.h"
#include "nUtilitarios.h"

namespace nDrelmAPI {

TnDrelmControleTotalizador &DrelmControleTotalizador() { return TnSingleton<TnDrelmControleTotalizador>::GetInstance(); }

void MostrarCard(TnFormulario &form, const TRecordWidgetCardItem &card, int valor)
{
    if (EhExecutorJobs())
        return;
    const auto total = std::ranges::find(form.Totais(), QString(card.Descricao), &TnFormulario::TnTotal::Caption);
    form.SetTotal(total == form.Totais().end() ? form.CriarTotal(card.Descricao) : total->Name, QString::number(valor));
}

void TnDrelmControleTotalizador::Somar(const QString &card, int quantidade)
{
    FLstCardItemTotal[card] += quantidade;
    IncTotalReg(quantidade);
}

TRecTotalImportacao &TnDrelmControleTotalizador::DaRotina(const QString &rotina)
{
    if (!FLstImportacaoTotal.contains(rotina))
        throw Exception(QString("A rotina de importação \"%1\" não existe.").arg(rotina));
    return FLstImportacaoTotal[rotina];
}

void TnDrelmControleTotalizador::IncErro(const QString &rotina, int quantidade)
{
    DaRotina(rotina).Erro += quantidade;
    IncErro(quantidade);
}

void TnDrelmControleTotalizador::IncSucesso(const QString &rotina, int quantidade)
{
    DaRotina(rotina).Sucesso += quantidade;
    IncSucesso(quantidade);
}

void TnDrelmControleTotalizador::CarregarLstCardItemTotal()
{
    for (const TRecordWidgetCardItem &card : LST_WIDGET_CARD_ITEM)
        FLstCardItemTotal[card.Nome] = card.Valor;
}

void TnDrelmControleTotalizador::LimparTotais()
{
    CarregarLstCardItemTotal();
    InicializarLstImportacaoTotal();
}

void TnDrelmControleTotalizador::AtualizarWidgetContainer() const
{
    if (cards)
        for (const TRecordWidgetCardItem &card : LST_WIDGET_CARD_ITEM)
            MostrarCard(*cards, card, FLstCardItemTotal.at(card.Nome));
}

}
