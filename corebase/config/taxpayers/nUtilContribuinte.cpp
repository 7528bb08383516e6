/*
 * Loads the taxpayers of a state from its text files and finds them by formatted federal number.
 * GetUFContribuintes loads a state when it is first asked for; Carregar then runs a TLeitor for
 * each layout of the state, and the reader translates, formats and passes each taxpayer to
 * Incluir. Lines with an unknown status or regime stop the load with an exception, and a state is
 * kept only when all of its files went through.
 */
#include "nUtilContribuinte.h"
#include "Ugeraarquivo.h"
#include "nLayoutsContribuinte.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include <QDir>

namespace nUtilContribuinte {

namespace {

// Also used to take a CPF from the right end of a number that was filled up with zeros.
constexpr int DigitosDoCPF = 11;
constexpr char NaoEncontrado[] = "Item não encontrado";

/// The status or regime that a column names. Where the line is no taxpayer, the column may be blank.
template <class T> T Traduzir(const TColunar *campo, const std::map<QString, T> &textos, bool exigido)
{
    // The layout has no such column, which leaves the zero value of the type.
    if (!campo)
        return {};
    const QString texto = campo->AsString();
    const bool vazio = Trim(texto).isEmpty();
    // The text is looked up with its padding, except that a blank column of whatever width becomes
    // the empty key. That entry, where there is one, counts even if the column isn't required.
    if (const auto achado = textos.find(vazio ? QString() : texto); achado != textos.end())
        return achado->second;
    if (vazio && !exigido)
        return {};
    throw Exception(QString("%1: %2\r\n%3").arg(campo->Name, texto, NaoEncontrado));
}

}

// ---- one file

class TUFContribuinteBase::TLeitor : public TImporterFile {
public:
    // The folder and the layout decide the file; the columns come from the layout in the order of
    // the file.
    TLeitor(TUFContribuinteBase &estado, const TLayout &layout, const QString &pasta)
        : TImporterFile(pasta, layout.Arquivo(), layout.Separador), estado(estado), layout(layout)
    {
        TRecord &registro = Records.Add(layout.TipoRegistro);
        registro.Identificadores = layout.TipoRegistro.isEmpty() ? QStringList() : QStringList{"Tipo_do_registro"};
        for (const auto &[nome, largura] : layout.Campos)
            registro.CreateFieldToString(nome, largura);
        // Looked up once for all lines. A layout with EmGrupos has none of these four, and its
        // lines don't use them. The others need the first two, which are read without a test,
        // while Situacao and Regime may be missing.
        federal = registro.FindField("InscrFederal");
        estadual = registro.FindField("InscrEstad");
        situacao = registro.FindField("Situacao");
        regime = registro.FindField("Regime");
        // The handler holds this, so the reader must stay where it was built. Inside it, a plain
        // layout would name the constructor's parameter, which isn't captured.
        registro.OnAfterData = [this](TFilerFile &, TRecord &linha, bool &) {
            if (this->layout.EmGrupos)
                LerDoGrupo(linha.Fields(0).AsString());
            else
                LerContribuinte();
        };
    }

private:
    void LerContribuinte()
    {
        const QString numero = Trim(federal->AsString());
        // With a heading of 1, the first line doesn't count and the second does, if it has a
        // federal number.
        const bool conta = Linhas() > layout.Cabecalho && !numero.isEmpty();
        // The heading is translated too: that is how a file of another layout shows.
        TContibuinteAtivo lido{.Situacao = Traduzir(situacao, layout.Situacoes, conta), .Regime = Traduzir(regime, layout.Regimes, conta)};
        if (!conta || lido.Situacao == sInabilitado)
            return;
        // Files of persons may fill a CPF up to 14 places, so the last 11 digits are tried first.
        // If they aren't a right CPF, the whole number decides the type.
        lido.TipoInscrFederal =
            layout.Nome == "fisica" && ValidarCPF(LimparStrToInteger(numero).right(DigitosDoCPF)) ? nifCPF : TipoInscrFederal(numero);
        lido.InscrFederal = FormatarInscrFederal(lido.TipoInscrFederal, numero);
        lido.InscrEstad = estado.FormatarInscrEstad(estadual->AsString());
        estado.Incluir(std::move(lido));
    }

    /// A line for each number, and one that begins with a blank to end the taxpayer. A number without a line stays as it was.
    void LerDoGrupo(const QString &dado)
    {
        constexpr int DigitosEstadual = 9;
        // Tested first, as the blank at the start marks the end of a taxpayer. Otherwise a blank
        // in the tenth place means a state number of 9 digits, and a digit there means a federal
        // number.
        if (dado.startsWith(u' ')) {
            grupo.TipoInscrFederal = nifCNPJ;
            grupo.Situacao = *layout.EmGrupos;
            // The group is copied and not moved, because its values carry over to the next
            // taxpayer. An end line before the first federal number adds nothing.
            if (!grupo.InscrFederal.isEmpty())
                estado.Incluir(grupo);
        } else if (dado[DigitosEstadual] == u' ') {
            grupo.InscrEstad = estado.FormatarInscrEstad(dado.left(DigitosEstadual));
        } else {
            grupo.InscrFederal = FormatarInscrFederal(TipoInscrFederal(Trim(dado)), Trim(dado));
        }
    }

    TUFContribuinteBase &estado;
    const TLayout &layout;
    const TColunar *federal, *estadual, *situacao, *regime;
    TContibuinteAtivo grupo;
};

// ---- a state

const TContibuinteAtivo *TUFContribuinteBase::TryGetValue(const QString &inscrFederal) const
{
    const auto achado = contribuintes.find(inscrFederal);
    return achado == contribuintes.end() ? nullptr : &achado->second;
}

// Keeps the taxpayer under its formatted number. If the number is there already, the entry is
// replaced, so the last line or file read wins.
void TUFContribuinteBase::Incluir(TContibuinteAtivo contribuinte)
{
    contribuinte.SiglaEstado = sigla;
    // A CPF that begins with 00 and was filled up to the width of a CNPJ is a right CNPJ as well: it may be either.
    const QString digitos = LimparStrToInteger(contribuinte.InscrFederal);
    // Filling 11 digits up to 14 puts three zeros in front. Such a number is kept twice, as the
    // CNPJ it was read as and as the CPF in its last 11 digits, so that either form finds it.
    if (const QString cpf = digitos.right(DigitosDoCPF);
        contribuinte.TipoInscrFederal == nifCNPJ && digitos.startsWith(u"000") && ValidarCPF(cpf)) {
        TContibuinteAtivo pessoa = contribuinte;
        pessoa.TipoInscrFederal = nifCPF;
        pessoa.InscrFederal = FormatarInscrFederal(nifCPF, cpf);
        contribuintes[pessoa.InscrFederal] = std::move(pessoa);
    } else {
        // A number that could be either isn't proof of a type, so it leaves tipos alone.
        tipos.insert(contribuinte.TipoInscrFederal);
    }
    TContibuinteAtivo &lugar = contribuintes[contribuinte.InscrFederal];
    lugar = std::move(contribuinte);
}

QString TUFContribuinteBase::FormatarInscrEstad(const QString &inscricao) const
{
    // The mask is read from the ESTADO table once and then kept for the following lines.
    if (!mascara)
        mascara = PegarValorCampo("ESTADO", "MASCINSCRESTAD", "SIGLAESTADO = :ESTADO", {sigla}).AsString();
    QString texto = Trim(inscricao);
    // Files fill the number up to the width of their column, or leave its zeros out.
    const QString lugares = mascara->section(u';', 0, 0);
    // The digits in the mask tell the length. For 99.999.999-9 that is 9, so "00000123456789"
    // becomes "123456789" and "1234567" becomes "001234567". Text with anything but digits, or a
    // mask with a "c", is left as it is.
    if (const auto digitos = int(LimparStrToInteger(lugares).size());
        digitos > 0 && !lugares.contains(u'c') && !texto.isEmpty() && LimparStrToInteger(texto) == texto)
        texto = PreencherEsquerda(RemoverZerosAEsquerda(texto), digitos);
    return FormatarConteudoMascara(texto, *mascara);
}

QStringList TUFContribuinteBase::Arquivos() const
{
    QStringList arquivos;
    for (const TLayout &layout : Layouts())
        if (layout.SiglaEstado == sigla)
            arquivos << layout.Arquivo();
    return arquivos;
}

QString TUFContribuinteBase::Validar(const QString &pasta) const
{
    QString texto;
    // A missing file is reported in the text and isn't an error. The text stays empty just when
    // the state has no layout, and that throws.
    for (const QString &arquivo : Arquivos())
        Add(texto, arquivo + (QDir(pasta).exists(arquivo) ? " encontrado" : " não encontrado"), ";");
    if (texto.isEmpty())
        throw Exception("Não encontrado no site do estado.");
    return texto;
}

void TUFContribuinteBase::Carregar(const QString &pasta, TnFraProgresso *progresso)
{
    for (const TLayout &layout : Layouts())
        if (layout.SiglaEstado == sigla) {
            // A new reader for each file, so that an unfinished group doesn't pass into the next
            // one; the taxpayers all go into this state.
            TLeitor leitor(*this, layout, pasta);
            leitor.Progresso = progresso;
            leitor.Execute();
        }
}

// ---- all states

void TGerenteContribuinte::SetDiretorio(const QString &pasta)
{
    // An empty folder stays empty, since a slash alone would mean the root.
    diretorio = pasta.isEmpty() || pasta.endsWith(u'/') ? pasta : pasta + u'/';
}

QStringList TGerenteContribuinte::ListaUF()
{
    return {"AC", "AL", "AM", "AP", "BA", "CE", "DF", "ES", "GO", "MA", "MG", "MS", "MT", "PA",
            "PB", "PE", "PI", "PR", "RJ", "RN", "RO", "RR", "RS", "SC", "SE", "SP", "TO"};
}

QStringList TGerenteContribuinte::ListaUFImplementados()
{
    QStringList siglas;
    for (const TLayout &layout : Layouts())
        siglas << layout.SiglaEstado;
    // GO, MA and SC have two layouts each and would be listed twice.
    siglas.removeDuplicates();
    return siglas;
}

QString TGerenteContribuinte::ValidarArquivo(const QString &siglaEstado) const
{
    if (!ListaUF().contains(siglaEstado))
        throw Exception(QString("Estado %1 não registrado %2").arg(siglaEstado, NaoEncontrado));
    // Checked on a temporary state, so nothing is loaded or kept for later.
    return TUFContribuinteBase(siglaEstado).Validar(diretorio);
}

TUFContribuinteBase &TGerenteContribuinte::GetUFContribuintes(const QString &siglaEstado)
{
    if (const auto lido = estados.find(siglaEstado); lido != estados.end())
        return lido->second;
    if (!ListaUF().contains(siglaEstado))
        throw Exception(NaoEncontrado);
    // Half a list would tell that everybody else is no taxpayer.
    TUFContribuinteBase estado(siglaEstado);
    // Loaded into a local first: if a file throws, the map has no entry and the next call tries
    // again. A state of ListaUF without a layout is kept with no taxpayers.
    estado.Carregar(diretorio, Progresso);
    return estados.emplace(siglaEstado, std::move(estado)).first->second;
}

}
