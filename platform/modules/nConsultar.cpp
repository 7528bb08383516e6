#include "nConsultar.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nUtilInclusao.h"

namespace {

Variant Ler(const TnClientDataSet &dados, const QStringList &colunas)
{
    VariantList valores;
    for (const QString &coluna : colunas)
        valores.push_back(dados[coluna].AsVariant());
    return valores.size() == 1 ? valores.front() : Variant(valores);
}

}

bool Consultar(const QString &classe, const QString &colunas, Variant &valores, const TnPedidoConsulta &pedido)
{
    const auto consulta = CriarDMNovo<TnDMClientDataSet>(classe);
    if (!consulta)
        throw Exception(QString("A consulta \"%1\" não está disponível.").arg(classe));
    consulta->Filtrar = pedido.Filtrar;
    consulta->ShowCadConsDepoisCriarFiltro();
    if (pedido.SemNovo)
        consulta->ConfigurarActionForm({nActFInserir}, false);
    TnFormulario &form = consulta->CriarForm();
    form.Modal = true;
    form.MultiSelecao = pedido.MultiSelecao;
    form.Pesquisar = pedido.Texto;
    consulta->nClientDataSetOpen();
    TnClientDataSet &dados = consulta->nClientDataSet;
    const QStringList nomes = colunas.split(u';', Qt::SkipEmptyParts);
    // Only among the rows that are here: in a long table the person finds it sooner than all have come.
    TnClientDataSet::TBookmark atual = dados.GetBookmark();
    for (int i = 0; i < dados.RecordCount() && !pedido.MultiSelecao && !valores.IsNull(); ++i)
        dados.NaPosicao(i, [&] {
            if (Ler(dados, nomes) == valores)
                atual = dados.GetBookmark();
        });
    dados.GotoBookmark(atual);
    if (!Interlocutor().Escolher(*consulta))
        return false;

    if (!pedido.MultiSelecao) {
        valores = Ler(dados, nomes);
        return true;
    }
    TnClientDataSet todas; // a choice may be out of the filter's sight by now
    todas.CloneCursor(dados);
    std::vector<QStringList> textos(size_t(nomes.size()));
    for (const auto marca : consulta->Escolhidas)
        if (todas.GotoBookmark(marca))
            for (size_t i = 0; i < textos.size(); ++i)
                textos[i] << todas[nomes[qsizetype(i)]].AsString();
    VariantList listas;
    for (const QStringList &texto : textos)
        listas.push_back(texto.join(u';'));
    valores = listas.size() == 1 ? listas.front() : Variant(listas);
    return true;
}

namespace {

bool SaoCodigos(const QString &texto)
{
    try {
        return !TnInclusao(texto).Vazia();
    } catch (const EConvertError &) {
        return false;
    }
}

}

void ConsultaAvancada(TField &campo, const QString &texto, const TnRegistroPorNome &registro)
{
    TnFieldDefinicao &definicao = campo.Definicao;
    if (definicao.LinkLookupDataSetNome.isEmpty()) {
        definicao.LinkKeyFields = definicao.LinkLookupKeyFields = registro.CampoChave;
        definicao.LinkLookupCadastro = registro.Cadastro;
        definicao.LinkLookupDataSetNome = registro.Consulta;
        definicao.LinkLookupResultField = registro.CampoDescricao;
    }
    if (definicao.LinkLookupPesquisa.isEmpty())
        definicao.LinkLookupPesquisa = registro.CampoDescricao;

    const QString procurado = texto.trimmed();
    const bool varios = definicao.LinkLookupMultiSelecao;
    const TnLinkCampo link(campo);
    int64_t numero;
    if (procurado.isEmpty())
        return campo.Clear();
    if (varios ? SaoCodigos(procurado) : !link.Consulta && TryStrToInt(procurado, numero))
        return campo.SetValue(procurado);
    if (!link.Consulta)
        throw Exception(QString("A consulta \"%1\" não está disponível. Informe o código.").arg(definicao.LinkLookupDataSetNome));

    const TnLinkCampo::TnAchado achado = link.Buscar(procurado);
    if (achado.EhCodigo)
        return campo.SetValue(procurado);
    if (!achado.Chave.empty())
        return campo.SetValue(achado.Chave[size_t(link.Propria)]);
    const bool nenhum = achado.Condicao.isEmpty();
    Variant escolhido;
    if (!Consultar(
            definicao.LinkLookupDataSetNome, registro.CampoChave, escolhido,
            {.Filtrar = nenhum ? link.Restricao() : achado.Condicao, .Texto = nenhum ? procurado : QString(), .MultiSelecao = varios}))
        throw EConvertError(QString("Nenhum registro de \"%1\" foi escolhido para \"%2\".").arg(campo.Caption(), procurado));
    campo.SetValue(escolhido);
}

void TnFrmConGridRapida::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    form.Modal = true;
    form.DesenharCelula = OnDrawColumnCell;
    form.OnCloseQuery = OnCloseQuery;
}

bool TnFrmConGridRapida::ShowModal()
{
    nClientDataSetOpen();
    if (PosicionarPrimeiroRegistro)
        nClientDataSet.First();
    CriarForm();
    const bool escolhida = Interlocutor().Escolher(*this);
    DestruirForm();
    return escolhida;
}
