/*
 * Lets a person choose rows of a consultation and brings the choice back as values. Consultar
 * opens a new module, places its cursor, hands it to the Interlocutor and reads what was chosen;
 * ConsultaAvancada settles typed text without a window where it can, and otherwise goes through
 * Consultar. Choices under way stand in a stack that EscolhaAberta searches. TnFrmConGridRapida
 * runs the same kind of dialog over its own rows.
 */
#include "nConsultar.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include "nUtilInclusao.h"
#include <QRegularExpression>
#include <QScopeGuard>

namespace {

// One column gives its bare value, several give a list in the order asked for: the same shapes
// that IrPara takes.
Variant Ler(const TnClientDataSet &dados, const QStringList &colunas)
{
    VariantList valores;
    for (const QString &coluna : colunas)
        valores.push_back(dados[coluna].AsVariant());
    return valores.size() == 1 ? valores.front() : Variant(valores);
}

/// Moves to the row of the values. One that the list leaves out, say by its period, joins it: it may stay chosen.
bool IrPara(TnDMClientDataSet &consulta, const QString &colunas, const Variant &valores)
{
    if (valores.IsNull() || (valores.Kind() == Variant::Lista && std::ranges::any_of(valores.AsList(), &Variant::IsNull)))
        return false;
    if (consulta.nClientDataSet.Locate(colunas, valores))
        return true;
    const auto nomes = [](const QString &lista) {
        QStringList partes = SepararNomes(lista.toUpper());
        partes.sort();
        return partes;
    };
    // Fetching by key works only when the given columns are exactly the primary key, in whatever
    // order or case.
    if (nomes(colunas) != nomes(consulta.ChavePrimaria()))
        return false;
    const QStringList dadas = SepararNomes(colunas.toUpper());
    VariantList chave;
    // The values go into the key's own order: for columns "B;A" with values 2 and 1, a key "A;B"
    // becomes 1 and 2.
    for (const QString &coluna : SepararNomes(consulta.ChavePrimaria().toUpper()))
        chave.push_back(valores.Kind() == Variant::Lista ? valores.AsList()[size_t(dadas.indexOf(coluna))] : valores);
    return consulta.BuscarRegistro(chave);
}

std::vector<TnEscolhaAberta> abertas; ///< a window that one opens from within another closes first

}

const TnEscolhaAberta *EscolhaAberta(const TnDMClientDataSet &consulta)
{
    // The pointer goes into the vector, so it holds only until the next choice opens or closes.
    const auto esta = std::ranges::find(abertas, &consulta, &TnEscolhaAberta::Consulta);
    return esta == abertas.end() ? nullptr : &*esta;
}

std::map<QString, QString> IguaisEmTodas(const QString &condicao)
{
    static const QRegularExpression igualdade(R"(^\s*(?:\w+\.)?(\w+) = (?:'([^']*)'|(\d+))\s*$)");
    std::map<QString, QString> iguais;
    // Parts that are no plain equality are passed over, but an "or" in one of them voids
    // everything: "t_t.A = 'x' and B > 3" gives A = x, while "A = 1 or B = 2" gives nothing.
    for (const QString &parte : condicao.split(" and "))
        if (const auto achada = igualdade.match(parte); achada.hasMatch())
            iguais[achada.captured(1).toUpper()] = achada.captured(2) + achada.captured(3);
        else if (parte.contains(" or ", Qt::CaseInsensitive))
            return {};
    return iguais;
}

void TrabalharPara(TnDMClientDataSet &modulo, const std::map<QString, QString> &valores)
{
    // The map's keys must be in capitals, as IguaisEmTodas gives them; those that the module
    // doesn't ask for, or with an empty value, are passed over.
    for (const QString &chave : SepararNomes(modulo.PegarVerificaSelecao().toUpper()))
        if (const auto seu = valores.find(chave); seu != valores.end() && !seu->second.isEmpty())
            modulo.SetEscolha(chave, seu->second);
}

bool Consultar(const QString &classe, const QString &colunas, Variant &valores, const TnPedidoConsulta &pedido)
{
    const auto consulta = CriarDMNovo<TnDMClientDataSet>(classe);
    if (!consulta)
        throw Exception(QString("A consulta \"%1\" não está disponível.").arg(classe));
    consulta->Filtrar = pedido.Achados.isEmpty() ? pedido.Filtrar : pedido.Achados;
    consulta->ShowCadConsDepoisCriarFiltro();
    // The fixed equalities come from Filtrar even when Achados has taken its place as the filter,
    // and are set before the module opens.
    TrabalharPara(*consulta, IguaisEmTodas(pedido.Filtrar));
    if (pedido.SemNovo)
        consulta->ConfigurarActionForm({nActFInserir}, false);
    TnFormulario &form = consulta->CriarForm();
    form.Modal = true;
    form.MultiSelecao = pedido.MultiSelecao;
    consulta->nClientDataSetOpen();
    TnClientDataSet &dados = consulta->nClientDataSet;
    const QStringList nomes = colunas.split(u';', Qt::SkipEmptyParts);
    // However long the table is: Enter has to leave the field as it was.
    const bool noAtual = !pedido.MultiSelecao && IrPara(*consulta, colunas, valores);
    form.Pesquisar = noAtual || !pedido.Achados.isEmpty() ? QString() : pedido.Texto;
    abertas.push_back({consulta.get(), pedido, noAtual});
    const auto fechar = qScopeGuard([] { abertas.pop_back(); });
    if (!Interlocutor().Escolher(*consulta))
        return false;

    if (!pedido.MultiSelecao) {
        valores = Ler(dados, nomes);
        return true;
    }
    TnClientDataSet todas; // a choice may be out of the filter's sight by now
    todas.CloneCursor(dados);
    // One text per column: rows (3, A) and (7, B) under two columns give the list "3;7" and "A;B",
    // under the first alone just "3;7".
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
    // Several codes are taken without a lookup; a single number only when there is no consultation
    // to look it up in, otherwise Buscar decides whether it is a code.
    if (varios ? SaoCodigos(procurado) : !link.Consulta && TryStrToInt(procurado, numero))
        return campo.SetValue(procurado);
    if (!link.Consulta)
        throw Exception(QString("A consulta \"%1\" não está disponível. Informe o código.").arg(definicao.LinkLookupDataSetNome));

    const TnLinkCampo::TnAchado achado = link.Buscar(procurado);
    if (achado.EhCodigo)
        return campo.SetValue(procurado);
    if (!achado.Chave.empty())
        return campo.SetValue(achado.Chave[size_t(link.Propria)]);
    Variant escolhido;
    // The value passed is still null, so the cursor begins on no given row; giving up raises
    // before SetValue is reached.
    if (!Consultar(definicao.LinkLookupDataSetNome, registro.CampoChave, escolhido,
                   {.Filtrar = link.Restricao(), .Achados = achado.Condicao, .Texto = procurado, .MultiSelecao = varios}))
        throw EConvertError(QString("Nenhum registro de \"%1\" foi escolhido para \"%2\".").arg(campo.Caption(), procurado));
    campo.SetValue(escolhido);
}

void TnFrmConGridRapida::AntesConfigurar(TnFormulario &form)
{
    // The handlers pass to the form while CriarForm builds it, so the caller sets them before
    // ShowModal.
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
    // Only the form goes afterwards; the module stays, so that the caller can read the chosen row
    // from it.
    CriarForm();
    const bool escolhida = Interlocutor().Escolher(*this);
    DestruirForm();
    return escolhida;
}
