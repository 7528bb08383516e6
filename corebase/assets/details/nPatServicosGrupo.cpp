/*
 * Lets the details of an asset's group be edited in a form made from their definitions. The
 * group's details are read with the asset's values, copied into the single row of an in-memory
 * dataset, and shown; posting that row writes the differences back to the database. Module and
 * form are kept by group and used again for other assets until the definitions change. The asset,
 * its details and the form on show are state of the service, so one form is active at a time.
 */
#include "nPatServicosGrupo.h"
#include "nBlockCommand.h"
#include "nFrmCadastro.h"
#include "nTransacao.h"
#include "nUtilitarios.h"
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <QVBoxLayout>

namespace nPatServicosGrupo {
namespace {

constexpr int TamanhoDoTexto = 300, TamanhoDaLista = 100, LarguraDaLista = 50;

class TnDetalhesDoGrupo final : public TnPatDMPatBemDetalhe {
public:
    // The group's number keeps the names of the modules apart. The action is a member, so it lives
    // as long as the module that points to it.
    TnDetalhesDoGrupo(int64_t grupo, const QString &caption)
    {
        Name = QString("TnPatDMPatBemDetalheGrupo%1").arg(grupo);
        acao = {.Caption = caption, .Name = "act" + Name, .CriarMenu = false, .ControlaDireito = false};
        Action = &acao;
        Iniciar();
        nClientDataSet.Caption = caption;
        nClientDataSet.nLogChanges = false;
    }
    QString Caption() const override { return acao.Caption; }

private:
    TnAction acao;
};

}

void OferecerValores(TField &campo, const QString &valores)
{
    campo.Definicao.TipoControle = ntcComboBox;
    // The same text serves as name and as stored value. Empty pieces are skipped, so "A;;B" offers
    // A and B.
    for (const QString &valor : valores.split(';', Qt::SkipEmptyParts))
        campo.Definicao.NomesValores.emplace_back(valor, valor);
}

// "DATA" may stand anywhere in the type, but "DICVALOR" has to match in full; everything else is
// text.
TnFieldType TipoDoDetalhe(const QString &tipo) { return tipo.contains("DATA") ? ftDate : tipo == "DICVALOR" ? ftFloat : ftString; }

TnPatServicosGrupo &TnPatServicosGrupo::ServicosGrupo() { return TnSingleton<TnPatServicosGrupo>::GetInstance(); }
TnPatServicosGrupo::~TnPatServicosGrupo() { DestruirObjetos(); }

void TnPatServicosGrupo::DestruirObjetos()
{
    // Forms go before the modules they show, which clear() destroys.
    for (const auto &[grupo, cadastro] : cadastros)
        delete cadastro.Form;
    cadastros.clear();
    detalhes.reset();
}

TnFrmCadastro *TnPatServicosGrupo::CriarCadastroGrupo(int64_t codigoBem, int64_t codigoGrupo, QWidget *pai)
{
    // Taken out of its window, the form is no longer destroyed along with it and can be shown
    // again.
    if (mostrado)
        std::exchange(mostrado, nullptr)->setParent(nullptr); // which hides it
    // Set before the form can be used, because posting writes to this asset and compares with
    // these details.
    bem = codigoBem;
    // The left join also returns details for which the asset has no value yet; those come with a
    // null one.
    detalhes = ExecutarSQL("select A.CodigoDetalhe, A.Descricao, A.TipoDetalhe, A.Valores, B.Valor from PATGRUPODETALHE A "
                           "left join PATBEMGRUPODETALHE B on B.CODIGODETALHE = A.CODIGODETALHE and B.CODIGOBEM = :pCodigoBem "
                           "where A.CODIGOGRUPO = :pCodigoGrupo order by A.CodigoDetalhe",
                           {codigoBem, codigoGrupo});
    if (detalhes->IsEmpty())
        return nullptr;

    TnCadastro &cadastro = CadastroDoGrupo(codigoGrupo);
    {
        // Loading ends in a post, which would otherwise write the loaded values back. The guard
        // resets the flag even when loading fails.
        const QScopedValueRollback guarda(carregando, true);
        InserirDadosBem(*detalhes, cadastro.Modulo->nClientDataSet);
    }
    if (!cadastro.Form)
        cadastro.Form = CriarFrm(*cadastro.Modulo).release();
    mostrado = cadastro.Form;
    if (pai)
        (pai->layout() ? pai->layout() : new QVBoxLayout(pai))->addWidget(mostrado);
    mostrado->show();
    return static_cast<TnFrmCadastro *>(mostrado.data());
}

TnPatServicosGrupo::TnCadastro &TnPatServicosGrupo::CadastroDoGrupo(int64_t codigoGrupo)
{
    TnCadastro &cadastro = cadastros[codigoGrupo];
    // The values are left out of the comparison, so another asset of the group finds the same
    // module, while a changed description, type or list has it rebuilt.
    const VariantList definicoes = GetFieldRecordValues(*detalhes, "CodigoDetalhe;Descricao;TipoDetalhe;Valores");
    if (cadastro.Modulo && cadastro.Definicoes == definicoes)
        return cadastro;

    // The form shows the old module, so it goes first.
    delete cadastro.Form;
    cadastro.Modulo = CriarDMFake(codigoGrupo, "Detalhes do Grupo/Família");
    TnPatDMPatBemDetalhe &modulo = *cadastro.Modulo;
    CriarCamposDetalhe(*detalhes, modulo.nClientDataSet);
    modulo.SetTituloGrupoSeparador("Detalhamento de Valores do Grupo/Família");
    // It has the one row, and no table behind it.
    modulo.ConfigurarActionForm({nActFAtualizar, nActFInserir, nActFExcluir, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo},
                                false);
    modulo.nClientDataSet.AfterPost = [this](TnClientDataSet &dados) { nClientDataSetAfterPost(dados); };
    // Noted last: if building fails halfway, the definitions do not match at the next call and the
    // module is built again.
    cadastro.Definicoes = definicoes;
    return cadastro;
}

void TnPatServicosGrupo::nClientDataSetAfterPost(TnClientDataSet &cadastro)
{
    if (!carregando)
        GravarValores(bem, *detalhes, cadastro);
}

TnDMPtr<TnPatDMPatBemDetalhe> TnPatServicosGrupo::CriarDMFake(int64_t codigoGrupo, const QString &caption)
{
    return TnDMPtr<TnPatDMPatBemDetalhe>(new TnDetalhesDoGrupo(codigoGrupo, caption));
}

TField &TnPatServicosGrupo::CriarField(const QString &tipo, const QString &nome, TnClientDataSet &cadastro)
{
    const TnFieldType dado = TipoDoDetalhe(tipo);
    // Just text needs a size; the other types pass 0.
    return cadastro.AddField(nome, dado, dado == ftString ? TamanhoDoTexto : 0);
}

void TnPatServicosGrupo::CriarCamposDetalhe(TnClientDataSet &detalhes, TnClientDataSet &cadastro)
{
    const auto &detalhe = detalhes.PegarMapper<TMapperGrupodet>();
    detalhes.ForEach([&] {
        // A detail with a list is text whatever its type says, since its values are offered as
        // texts.
        TField &campo = detalhe.EhLista() ? cadastro.AddField(detalhe.NomeDoCampo(), ftString, TamanhoDaLista)
                                          : CriarField(detalhe.TipoDetalhe.AsString(), detalhe.NomeDoCampo(), cadastro);
        campo.DisplayLabel = detalhe.Descricao.AsString();
        if (campo.DataType == ftString)
            campo.Definicao.DisplayWidth = LarguraDaLista;
        if (detalhe.EhLista())
            return OferecerValores(campo, detalhe.Valores.AsString());
        campo.Definicao.Dicionario = detalhe.TipoDetalhe.AsString();
        campo.Definicao.DicListaProperty << "DisplayLabel";
    });
    cadastro.CreateDataSet();
}

QStringList TnPatServicosGrupo::PegarNomesValoresFromValor(const QString &valores)
{
    QStringList itens;
    for (const QString &valor : valores.split(';', Qt::SkipEmptyParts))
        itens << valor + '=' + valor;
    return itens;
}

void TnPatServicosGrupo::InserirDadosBem(TnClientDataSet &detalhes, TnClientDataSet &cadastro)
{
    cadastro.DisableControls();
    const auto religar = qScopeGuard([&] { cadastro.EnableControls(); });
    // An edit left open from the asset before is dropped, and then its row, so that the dataset
    // holds one row again.
    cadastro.Cancel();
    cadastro.EmptyDataSet();
    TnEdicao linha(cadastro, TnEdicao::Nova);
    const auto &detalhe = detalhes.PegarMapper<TMapperGrupodet>();
    detalhes.ForEach([&] {
        // Caught for each field, so that one value that does not convert leaves the others loaded.
        try {
            cadastro[detalhe.NomeDoCampo()] = detalhe.Valor.AsVariant();
        } catch (const Exception &) {
            // Stored when the detail was of another type: it has to be typed again.
        }
    });
    linha.Post();
}

// Writes only what differs from the loaded values. From "10" to "5" the row is updated and from
// "10" to nothing it is deleted. From nothing to "5" an insert follows a delete, which removes a
// row that may exist with an empty value.
void TnPatServicosGrupo::GravarValores(int64_t codigoBem, TnClientDataSet &detalhes, const TnClientDataSet &cadastro)
{
    auto &detalhe = detalhes.PegarMapper<TMapperGrupodet>();
    // Follows the current row of detalhes, so it gives the typed value of whichever detail the
    // loop is at.
    const auto digitado = [&] { return cadastro[detalhe.NomeDoCampo()].AsString(); };
    TBlockCommand comandos;
    detalhes.ForEach([&] {
        const QString valor = digitado();
        const int64_t codigo = detalhe.CodigoDetalhe.AsInteger();
        if (valor == detalhe.Valor.AsString())
            return;
        // An older row may hold an empty value.
        if (valor.isEmpty() || detalhe.Valor.AsString().isEmpty())
            comandos.Add("delete from PATBEMGRUPODETALHE where CODIGOBEM = ? and CODIGODETALHE = ?", {codigoBem, codigo});
        if (detalhe.Valor.AsString().isEmpty())
            comandos.Add("insert into PATBEMGRUPODETALHE (CODIGOBEM, CODIGODETALHE, VALOR) values (?, ?, ?)", {codigoBem, codigo, valor});
        else if (!valor.isEmpty())
            comandos.Add("update PATBEMGRUPODETALHE set VALOR = ? where CODIGOBEM = ? and CODIGODETALHE = ?", {valor, codigoBem, codigo});
    });
    // The commands run in one transaction, so the values are saved together or not at all.
    comandos.ExecutarComTransacao();

    // Reached once the database has taken the changes. The typed values become the loaded ones, so
    // a second post compares with what is stored now.
    detalhes.ForEach([&] {
        TnEdicao edicao(detalhes);
        detalhe.Valor = digitado();
        edicao.Post();
    });
}

}
