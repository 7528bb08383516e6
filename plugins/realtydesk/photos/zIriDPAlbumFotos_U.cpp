/*
 * Shows small photos in groups and opens the large ones from them. Running the module reads the
 * thumbnails into Fotos by the caller's statement; the form class below then draws them and passes
 * a chosen photo back to AmpliarFoto. That hands the caller's second statement, the one for large
 * photos, to the gallery.
 */
#include "zIriDPAlbumFotos_U.h"
#include "nFrmOferecido.h"
#include "nUtil.h"
#include "zIriFrmMiniaturas_U.h"
#include "zIriSFuncoes_U.h"
#include <QLabel>
#include <QVBoxLayout>

using namespace zIriMiniaturas_U;

namespace zIriDPAlbumFotos_U {

void TnMobDPAlbumFotos::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    form.FindAction("ActionExecutar")->SetVisible(false);
    FBtnAmpliarFoto = &form.CriarToolButton("Ampliar Imagem", "Ampliar Imagem", "F6", [this] { AmpliarFoto(0); }, "buscar");
    // There is nothing to enlarge until Executar has found photos.
    FBtnAmpliarFoto->SetEnabled(false);
}

void TnMobDPAlbumFotos::Executar()
{
    TnDMPowerParam::Executar();
    const QString sql = Trim(Param("pSqlFotoPequena").AsString());
    Fotos.clear();
    // The statement itself tells which case it is. A statement on EMPREENDIMENTOFOTO alone doesn't
    // contain this name, so it falls to the caller's title.
    if (sql.contains("IMOVELFOTO", Qt::CaseInsensitive)) // those of its development come with them
        Fotos = LerMiniaturas(sql, "Imóvel", "Empreendimento");
    else if (!sql.isEmpty())
        Fotos = LerMiniaturas(sql, Trim(Param("pLabelSeparador").AsString()));
    // The button is made together with the form; run without one, the pointer is still null.
    if (Form())
        FBtnAmpliarFoto->SetEnabled(!Fotos.empty());
}

void TnMobDPAlbumFotos::AmpliarFoto(int64_t seq) const { zIriSFuncoes_U::AmpliarFoto(Param("pSqlFotoGrande").AsString(), int(seq)); }

N_CLASSE(TnMobDPAlbumFotos);

namespace {

class TnMobFPAlbumFotos : public zIriFrmMiniaturas_U::TnFrmMiniaturas {
public:
    using TnFrmMiniaturas::TnFrmMiniaturas;

protected:
    void Mostrar() override
    {
        MostrarFotos(Album().Fotos);
        // An empty album explains where photos are added instead of staying blank.
        if (Album().Fotos.empty())
            Pagina().addWidget(new QLabel("Ainda não há fotos: elas são incluídas no cadastro, em \"Fotos\"."));
    }
    void Ampliar(int64_t seq) override { Album().AmpliarFoto(seq); }

private:
    const TnMobDPAlbumFotos &Album() const { return static_cast<TnMobDPAlbumFotos &>(Modulo()); }
};

const TnFrmOferecido<TnMobFPAlbumFotos> oferta("TnMobFPAlbumFotos");

}
}
