// The page of a property: its data in groups, and its photos below them.
#include "nCores.h"
#include "nEstilo.h"
#include "nFraNDGrupoSeparador_U.h"
#include "nFrmOferecido.h"
#include "zIriDPDadosImovel_U.h"
#include "zIriFrmMiniaturas_U.h"
#include <QLabel>
#include <QVBoxLayout>

using zIriDPDadosImovel_U::TnMobDPDadosImovel;

namespace {

// Draws nothing itself: Mostrar() turns fields of the module's nCds into labels, and the base
// class gets the photos. A click on one comes back through Ampliar().
class TnMobFPDadosImovel : public zIriFrmMiniaturas_U::TnFrmMiniaturas {
public:
    explicit TnMobFPDadosImovel(TnDM &modulo) : TnFrmMiniaturas(modulo), dados(static_cast<TnMobDPDadosImovel &>(modulo)) {}

protected:
    void Mostrar() override
    {
        // Each string is one line of the page. Its first field matters most: MostrarLinha() takes
        // the heading of the group from it.
        for (const char *linha : {"Imovel;ValorVenda;ValorLocacao", "AreaConst;AreaUtil;Area;Chave", "Empreendimento;Construtora",
                                  "Logradouro;Complemento", "Comodos", "InfraEstru"})
            MostrarLinha(QString(linha).split(u';'));
        MostrarFotos(dados.Fotos);
    }
    void Ampliar(int64_t seq) override { dados.AmpliarFoto(seq); }

private:
    void MostrarLinha(const QStringList &campos)
    {
        constexpr int Espaco = 25;
        // The heading doesn't depend on the field being visible, so hiding the first field of a
        // line keeps the group's title.
        if (const QString grupo = dados.nCds[campos.front()].Definicao.CaptionSeparador; !grupo.isEmpty())
            Pagina().addWidget(new nFraNDGrupoSeparador_U::TnFraNDGrupoSeparador(this, grupo));
        auto *linha = new QGridLayout;
        linha->setContentsMargins(Espaco, 0, 0, 0);
        linha->setHorizontalSpacing(Espaco);
        linha->setVerticalSpacing(0);
        int coluna = 0;
        // coluna advances for visible fields only, so a hidden one leaves no gap: without
        // ValorVenda, ValorLocacao moves from column 2 to 1.
        for (const QString &nome : campos)
            if (const TField &campo = dados.nCds[nome]; campo.Visible) {
                linha->addWidget(Rotulo(campo.Caption(), Estilo::TextoFraco), 0, coluna);
                linha->addWidget(Valor(campo), 1, coluna++);
            }
        // The last column takes the spare width, which keeps the others together at the left.
        linha->setColumnStretch(coluna - 1, 1);
        Pagina().addLayout(linha);
    }

    QLabel *Valor(const TField &campo) const
    {
        // Memos lose their carriage returns, so that line feeds alone break the lines, and they
        // are the only values that wrap.
        QLabel *valor = Rotulo(campo.DataType == ftMemo ? campo.AsString().remove(u'\r') : campo.Text(),
                               campo.FieldName == "Chave" ? CorDoNumero(dados.CorChave) : Estilo::Texto);
        valor->setObjectName(campo.FieldName);
        valor->setTextInteractionFlags(Qt::TextSelectableByMouse);
        valor->setWordWrap(campo.DataType == ftMemo);
        QFont letra = font();
        letra.setBold(campo.FieldName.startsWith("Valor"));
        valor->setFont(letra);
        return valor;
    }

    static QLabel *Rotulo(const QString &texto, const QColor &cor)
    {
        auto *rotulo = new QLabel(texto);
        // Without this, QLabel would guess the format, and data that looks like markup would be
        // rendered instead of shown as typed.
        rotulo->setTextFormat(Qt::PlainText);
        QPalette tinta = rotulo->palette();
        tinta.setColor(QPalette::WindowText, cor);
        rotulo->setPalette(tinta);
        return rotulo;
    }

    TnMobDPDadosImovel &dados;
};

const TnFrmOferecido<TnMobFPDadosImovel> oferta("TnMobFPDadosImovel");

}
