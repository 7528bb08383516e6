#include "nControleConsulta_U.h"
#include "nCampoNaTela.h"
#include "nExcecoes.h"
#include "nPrepararDM.h"
#include "nSemControles.h"

namespace nControleConsulta_U {

TnRegistro::TnRegistro(const QString &classe, bool reler)
{
    constexpr const char *Instancia = "Controle"; // not the one that a person may have on the screen
    consulta = dynamic_cast<TnDMClientDataSet *>(FindGlobalDataModule(classe, Instancia));
    if (reler || !consulta || !consulta->nClientDataSet.Active())
        consulta = PrepararDM(classe, Instancia);
    if (!consulta)
        return;
    consulta->nClientDataSet.FetchAll();
    linhas.CloneCursor(consulta->nClientDataSet);
}

void TnRegistro::ForEach(const std::function<void()> &acao)
{
    if (consulta)
        linhas.ForEach(acao);
}

bool TnRegistro::Achar(const VariantList &chave)
{
    return consulta && consulta->BuscarRegistro(chave) && linhas.GotoBookmark(consulta->nClientDataSet.GetBookmark());
}

TnFrmListaAgrupada::TnFrmListaAgrupada(const QString &caption, const QString &campoCodigo, const QString &recusa)
    : TnFrmConGridRapida(caption)
{
    PosicionarPrimeiroRegistro = false;
    nClientDataSet.nLogChanges = false;
    OnDrawColumnCell = [campoCodigo](const TField &coluna, TnEstiloCelula &estilo) {
        estilo.Negrito = coluna.DataSet()[campoCodigo].IsNull();
    };
    OnCloseQuery = [this, campoCodigo, recusa] {
        if (Campo(campoCodigo).IsNull())
            throw Exception(recusa);
    };
}

QString TnFrmListaAgrupada::CamposPesquisaChave() const
{
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        if (const TField &coluna = nClientDataSet.Fields(i); coluna.Visible && coluna.FieldName.startsWith("DESCR"))
            return coluna.FieldName;
    return {};
}

TField &TnFrmListaAgrupada::Coluna(const QString &nome, TnFieldType tipo, int tamanho, const QString &rotulo, int largura)
{
    TField &coluna = nClientDataSet.AddField(nome, tipo, tamanho);
    coluna.DisplayLabel = rotulo;
    coluna.Visible = !rotulo.isEmpty();
    coluna.Definicao.DisplayWidth = largura;
    return coluna;
}

void TnFrmListaAgrupada::Preencher(const std::vector<VariantList> &linhas, const QString &campos, const Variant &valores)
{
    const TnSemControles semControles(nClientDataSet);
    nClientDataSet.EmptyDataSet();
    for (const VariantList &linha : linhas)
        nClientDataSet.AppendRecord(linha);
    if (std::ranges::any_of(valores.AsList(), &Variant::IsNull) || valores.IsNull() || !nClientDataSet.Locate(campos, valores))
        nClientDataSet.First();
}

bool EstaNumaFicha(const TField &campo)
{
    const auto *cadastro = dynamic_cast<const TnDMClientDataSet *>(ModuloDoCampo(campo));
    return cadastro && cadastro->Declaracao().TipoForm != ntfCadGrid && cadastro->Declaracao().TipoForm != ntfCadCxGrid
        && !cadastro->GetFormClass().contains("Grid");
}

bool PodeAlterar(const TField &campo)
{
    const TnDMCampos *modulo = ModuloDoCampo(campo);
    return modulo ? modulo->PodeAlterarEnabled(campo) : campo.Definicao.Enabled && !campo.Definicao.ReadOnly;
}

void Digitar(TField &campo, const QString &texto)
{
    campo.DataSet().Edit();
    const Variant antes = campo.AsVariant();
    campo.SetText(texto);
    if (campo.Definicao.OnChange && !(antes == campo.AsVariant()))
        campo.Definicao.OnChange(campo);
}

}
