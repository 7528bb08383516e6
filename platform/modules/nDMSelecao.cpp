#include "nDMSelecao.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nValidarPeriodos.h"

namespace {

const QString Chaves = "Chaves";

/// The two products share their settings, but choose different things.
QString Secao() { return PegarProduto() == 0 ? "SelecaoEmpresa" : "Selecao"; }

/// Keys that no dictionary entry describes.
struct TnChaveConhecida {
    const char *Fim, *Caption, *Consulta;
};
constexpr TnChaveConhecida conhecidas[] = {
    {"CODIGOESCRIT", "Empresa", "TnMobDCEmpresa"}, {"CODIGOEMPRESA", "Empresa", ""},  {"CODIGOESTAB", "Filial", ""},
    {"_MAIORIGUAL", "Data Inicial", ""},           {"_MENORIGUAL", "Data Final", ""},
};

bool EhData(const QString &chave)
{
    return chave.endsWith("_MAIORIGUAL", Qt::CaseInsensitive) || chave.endsWith("_MENORIGUAL", Qt::CaseInsensitive);
}

std::unique_ptr<TnDMSelecao> &Atual()
{
    static std::unique_ptr<TnDMSelecao> atual;
    return atual;
}
std::unique_ptr<TnDMSelecao> (*fabricar)() = nullptr;

}

void TnDMSelecao::CriarCampos(const QStringList &chaves)
{
    dados = std::make_unique<TnClientDataSet>();
    for (const QString &chave : chaves) {
        TField &campo = dados->AddField(chave, EhData(chave) ? ftDate : ftInteger);
        campo.Definicao.Dicionario = chave.toUpper();
        campo.Required = true;
        // What registries hide, such as the office, is here to be asked for.
        campo.Definicao.DicListaProperty << "Required" << "Visible";
        Dicionario().Configurar(campo);
        for (const TnChaveConhecida &conhecida : conhecidas)
            if (chave.endsWith(QString(conhecida.Fim), Qt::CaseInsensitive)) {
                if (campo.DisplayLabel.isEmpty())
                    campo.DisplayLabel = QString::fromUtf8(conhecida.Caption);
                if (campo.Definicao.LinkLookupDataSetNome.isEmpty())
                    campo.Definicao.LinkLookupDataSetNome = QString(conhecida.Consulta);
            }
    }
    dados->CreateDataSet();
    IniciarCampos();
    dados->Append();
    for (const QString &chave : chaves)
        (*dados)[chave] = Selecao().Param(chave);
}

bool TnDMSelecao::ShowSelecionar(const QStringList &chaves)
{
    CriarCampos(chaves);
    confirmado = false;
    ShowForm(*this);
    return confirmado;
}

void TnDMSelecao::ValidarParametros()
{
    ValidarDado();
    ValidarPeriodos(*dados, false);
}

void TnDMSelecao::Confirmar()
{
    ValidarParametros();
    TnFormulario &form = CriarForm();
    QStringList mudaram, chaves;
    TnINI ini = CriarINIProduto();
    for (int i = 0; i < dados->FieldCount(); ++i) {
        const TField &campo = dados->Fields(i);
        chaves << campo.FieldName;
        ini.Gravar(Secao(), campo.FieldName, campo.Text(false));
        if (Selecao().Param(campo.FieldName) == campo.AsVariant())
            continue;
        Selecao().SetParam(campo.FieldName, campo.AsVariant());
        mudaram << campo.FieldName;
    }
    for (const QString &antiga : ini.Ler(Secao(), Chaves).split(u';', Qt::SkipEmptyParts))
        if (!chaves.contains(antiga, Qt::CaseInsensitive))
            chaves << antiga;
    ini.Gravar(Secao(), Chaves, chaves.join(u';'));
    if (!mudaram.isEmpty())
        Atualizar(form, mudaram.join(u';'));
    DepoisConfirmacao(form);
    CarregarExternalVal(form);
    confirmado = true;
}

QStringList TnDMSelecao::ChavesLembradas() { return CriarINIProduto().Ler(Secao(), Chaves).split(u';', Qt::SkipEmptyParts); }

void TnDMSelecao::Lembrar()
{
    const TnINI ini = CriarINIProduto();
    const QStringList chaves = ChavesLembradas();
    if (chaves.isEmpty())
        return;
    CriarCampos(chaves);
    try {
        for (const QString &chave : chaves)
            (*dados)[chave].SetText(ini.Ler(Secao(), chave));
        Confirmar();
    } catch (const Exception &) {
        Selecao().LimparSelecao(); // what was chosen isn't there any more
    }
    DestruirForm();
}

bool TnDMSelecao::Atualizar(TnFormulario &, const QString &nomes)
{
    for (const QString &nome : nomes.split(u';', Qt::SkipEmptyParts))
        ParaCadaDM([&](TnDM &modulo) {
            if (&modulo != this)
                modulo.AtualizarParametro(nome);
        });
    return true;
}

TnDMSelecao &DMSelecao()
{
    if (!Atual())
        Atual() = fabricar ? fabricar() : std::make_unique<TnDMSelecao>();
    return *Atual();
}

void SetDMSelecao(std::unique_ptr<TnDMSelecao> (*fabrica)())
{
    fabricar = fabrica;
    Atual().reset();
}
