/*
 * Keeps the persons in a local dataset, finds them there or loads them, and writes new and changed
 * ones to the database at once. A search makes one person current, and reading or changing works
 * on that person. InserirPessoa and AlterarPessoa share Preencher to fill the row and then call
 * Gravar, whose callbacks, set in the constructor, log each record, pass changes on to
 * nUtilSPEDFIS0175_U and solve clashes of codes. Counters and error messages add up until one of
 * the cleaning methods resets them.
 */
#include "nUtilPessoa_U.h"
#include "nDMClientDataSet.h"
#include "nLogDB.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilEstado_U.h"
#include "nUtilInscr.h"
#include "nUtilSPEDFIS0175_U.h"

using namespace nUtilCache_U;
using namespace nUtilEstado_U;

namespace nUtilPessoa_U {

namespace {

const TnLogObjeto Log{"ImportacaoPessoa", "Importação - Pessoa"};
constexpr const char *Consulta = "nZovDCPessoa";

/// What a foreigner without a federal registration has in its place.
QString InscricaoDoCodigo(int64_t codigo) { return FormatarInscrFederal(nifCPF, QString::number(codigo), true); }

// Converts by the type of the member, so that PegarPessoar can fill every field of the record with
// a single lambda.
template <class T> void Ler(const Variant &valor, T &membro)
{
    if constexpr (std::is_same_v<T, QString>)
        membro = valor.AsString();
    else if constexpr (std::is_same_v<T, TDateTime>)
        membro = valor.AsDateTime();
    else if constexpr (std::is_floating_point_v<T>)
        membro = valor.AsFloat();
    else
        membro = T(valor.AsInteger());
}

}

TnUtilPessoa &ControlePessoa() { return TnSingleton<TnUtilPessoa>::GetInstance(); }

TnUtilPessoa::TnUtilPessoa()
{
    pessoas.SetIndexFieldNames("INSCRFEDERAL;CODIGOPESSOA");
    // Runs during Gravar; AlterarPessoa reads gravados0175 right after it.
    pessoas.AfterUpdateRecord = [this](TnDelta &linha) {
        if (linha.Kind == ukModify)
            gravados0175 = nUtilSPEDFIS0175_U::Atualizar(linha);
        LogarRegistro(Log, "CODIGOPESSOA", linha);
    };
    // Only an insert that collides with an existing key is tried again, with a new code; any other
    // error aborts the write.
    pessoas.OnReconcileError = [this](TnDelta &linha, const std::exception &erro) {
        if (linha.Kind != ukInsert || ErroBanco(erro) != neKeyViolation)
            return raAbort;
        // Somebody typed the same code in.
        const int64_t codigo = proximoCodigo.GetProximoCodigo();
        // A registration made from the old code must follow the new one. The comparison needs the
        // old code, so it comes before CODIGOPESSOA is replaced.
        if (linha.NewValue("INSCRFEDERAL").AsString() == InscricaoDoCodigo(linha.NewValue("CODIGOPESSOA").AsInteger()))
            linha.SetNewValue("INSCRFEDERAL", InscricaoDoCodigo(codigo));
        linha.SetNewValue("CODIGOPESSOA", codigo);
        return raCorrect;
    };
}

// ---- finding

bool TnUtilPessoa::Encontrar(const QString &campos, const VariantList &pedidos)
{
    // Texts as they would be stored, or a name that is too long would be added again with each document.
    VariantList valores = pedidos;
    const QStringList nomes = campos.split(u';', Qt::SkipEmptyParts);
    // Only text columns are cut: in a column of size 40, a name of 50 characters is searched by
    // its first 40. Line feeds go first, as in Preencher, so that both count the same characters.
    for (size_t i = 0; i < valores.size() && qsizetype(i) < nomes.size(); ++i)
        if (const TField *campo = pessoas.FindField(nomes[qsizetype(i)].trimmed());
            campo && campo->DataType == ftString && valores[i].Kind() == Variant::Texto)
            valores[i] = valores[i].AsString().remove(u'\n').left(campo->Size);
    // From the cheapest to the dearest: rows already held, then the open query, then a search of
    // the database.
    return pessoas.Localizar(campos, valores) || EncontrarNaConsulta(campos, valores) || pessoas.Buscar(campos, valores);
}

bool TnUtilPessoa::EncontrarTexto(const char *campo, const QString &texto)
{
    const QString procurado = Trim(texto);
    // A blank text also clears Achou, so that a following AlterarPessoa can't change the person of
    // the search before.
    if (procurado.isEmpty())
        return pessoas.Achou = false;
    return Encontrar(campo, {procurado});
}

bool TnUtilPessoa::EncontrarNaConsulta(const QString &campos, const VariantList &valores)
{
    TnDMClientDataSet *consulta = ConsultaAberta(Consulta);
    // The query serves only if it is open and has all the fields asked for.
    if (!consulta
        || !std::ranges::all_of(campos.split(u';'), [&](const QString &campo) { return consulta->nClientDataSet.FindField(campo); }))
        return false;
    try {
        // The query yields only the code, null when nothing matches. The row itself is refreshed
        // if it is held, or else brought in.
        const VariantList codigo{consulta->nClientDataSet.Lookup(campos, valores, "CODIGOPESSOA")};
        return !codigo[0].IsNull() && (pessoas.AtualizarRegistro("CODIGOPESSOA", codigo) || pessoas.InserirRegisro("CODIGOPESSOA", codigo))
            && pessoas.Achou;
    } catch (const std::exception &erro) {
        throw Exception("nUtilPessoa: Erro ao carregar a pessoa pela consulta no controle\r\n" + MensagemDe(erro));
    }
}

int64_t TnUtilPessoa::PegarPessoar(TPessoaRecord &pessoa) const
{
    // A member whose column the dataset lacks keeps the value that the caller gave it.
    pessoa.ParaCada([&](const char *coluna, auto &membro) {
        if (pessoas.FindField(coluna))
            Ler(pessoas.Valor(coluna), membro);
    });
    return pessoas.Valor("CODIGOPESSOA").AsInteger();
}

QString TnUtilPessoa::GetMascInscrEstadual(const QString &siglaEstado) const
{
    auto &estados = ControleEstado();
    // An unknown state gives an empty mask.
    return estados.EncontrarEstadoSiglaEstado(siglaEstado) ? estados.GetValorCampo("MASCINSCRESTAD").AsString() : QString();
}

// ---- writing

bool TnUtilPessoa::TemNumero(const QString &inscricao) { return !LimparStrToInteger(inscricao).remove(u'0').isEmpty(); }

void TnUtilPessoa::Validar(const TPessoaRecord &pessoa)
{
    // Only states of Brazil demand a federal registration; a foreigner without one gets a
    // substitute in Preencher.
    const bool semInscricao =
        pessoa.INSCRFEDERAL.isEmpty() && ControleEstado().EncontrarEstadoCustom("SIGLAESTADO;ESTADOBRASIL", {pessoa.SIGLAESTADO, "1"});
    if (pessoa.NOMEPESSOA.isEmpty() || pessoa.TIPOINSCR == 0 || semInscricao || pessoa.SIGLAESTADO.isEmpty())
        throw Exception("nUtilPessoa: Tentando inserir pessoa sem os campos obrigatórios");
    // A state registration without digits other than zero, such as that of an exempt person, isn't
    // checked, nor is one from abroad.
    if (pessoa.SIGLAESTADO != "EX" && TemNumero(pessoa.INSCRESTAD) && !ValidarInscrEstSINTEGRA(pessoa.INSCRESTAD, pessoa.SIGLAESTADO))
        throw Exception("nUtilPessoa: Inscrição Estadual inválida para Estado/Município informado. Favor verificar!");
}

void TnUtilPessoa::Preencher(const TPessoaRecord &pessoa, int64_t codigo, const QStringList *campos)
{
    // Without "campos", as for an insert, every column that exists is written; with it, only the
    // listed ones.
    const auto preencher = [&](const QString &coluna, const Variant &valor) {
        TField *campo = pessoas.FindField(coluna);
        // What is missing and what is empty are no change.
        if (campo && (!campos || (InStrArray(coluna, *campos) && !(Vazio(valor) && Vazio(campo->AsVariant())))))
            campo->SetValue(valor);
    };
    pessoa.ParaCada([&](const QString &coluna, Variant valor) {
        if (valor.Kind() == Variant::Texto)
            valor = valor.AsString().remove(u'\n');
        if (coluna.startsWith(u"INSCR"))
            valor = Trim(valor.AsString());
        // The substitute is made from the person's own code, so it stays the same when that person
        // is filled in again.
        if (coluna == "INSCRFEDERAL" && (pessoa.SIGLAESTADO == "EX" || pessoa.TIPOINSCR == 4) && !TemNumero(pessoa.INSCRFEDERAL))
            valor = InscricaoDoCodigo(codigo);
        // 0 means that the municipality isn't known, and the column is left as it is.
        if (coluna != "CODIGOMUNIC" || pessoa.CODIGOMUNIC != 0)
            preencher(coluna, valor);
    });
    preencher("CODIGOUSUARIO", nDMConexao.CodigoUsuario);
}

int64_t TnUtilPessoa::InserirPessoa(const TPessoaRecord &pessoa)
{
    // Validation comes before Append, so a refused person leaves no half-made row behind.
    Validar(pessoa);
    pessoas.Append();
    try {
        const int64_t codigo = proximoCodigo.GetProximoCodigo();
        pessoas["CODIGOPESSOA"] = codigo;
        pessoas["DATAHORALCTO"] = Now();
        Preencher(pessoa, codigo);
        pessoas.Post();
    } catch (const std::exception &erro) {
        // Drops the unfinished row, so that the dataset leaves insert mode before the error goes
        // on.
        pessoas.Cancel();
        throw Exception("nUtilPessoa: Erro ao Inserir Pessoa Localmente \r\n" + MensagemDe(erro));
    }
    // The new row becomes the person found, which GetValorCampo reads below.
    pessoas.Achou = true;
    // Counted before the write, so a failed insert shows as a gap between TotalRegistrosGravar and
    // TotalRegistrosGravados.
    ++TotalRegistrosGravar;
    const QString inscricao = GetValorCampo("INSCRFEDERAL").AsString();
    try {
        pessoas.Gravar();
    } catch (const std::exception &erro) {
        // A failure in the database doesn't stop the import: the message is collected and the
        // caller gets -1. Invalid data and local errors, by contrast, are thrown.
        ListaErrosPessoa
            << QString("%1 | CDS: cdsPessoa | CNPJ/CPF/CEI: %2 | Razão Social: %3").arg(MensagemDe(erro), inscricao, pessoa.NOMEPESSOA);
        return -1;
    }
    ++TotalRegistrosGravados;
    // Read only after Gravar, because OnReconcileError may have replaced the code.
    const Variant codigo = GetValorCampo("CODIGOPESSOA");
    // Brings the new person into the open query as well, where EncontrarNaConsulta looks.
    if (TnDMClientDataSet *consulta = ConsultaAberta(Consulta))
        consulta->FetchRegistros("t_t.CODIGOPESSOA = :PESSOA", {codigo});
    return codigo.AsInteger();
}

QStringList TnUtilPessoa::Informados(const TPessoaRecord &pessoa, const QStringList &campos)
{
    QStringList informados;
    pessoa.ParaCada([&](const char *coluna, const Variant &valor) {
        // A postal code made of zeros only, like "00.000-000", is no information and must not
        // overwrite a stored one.
        const bool semNumero = !qstrcmp(coluna, "CEPENDERPESSOA") && !TemNumero(valor.AsString());
        if (!nUtilCache_U::Vazio(valor) && !semNumero && campos.contains(QString(coluna), Qt::CaseInsensitive))
            informados << coluna;
    });
    return informados;
}

int64_t TnUtilPessoa::AlterarPessoa(const TPessoaRecord &pessoa, const QStringList &campos)
{
    // There must be a current person, left by a search or an insert.
    if (!pessoas.Achou)
        return -1;
    const int64_t codigo = GetValorCampo("CODIGOPESSOA").AsInteger();
    TnEdicao edicao(pessoas);
    Preencher(pessoa, codigo, &campos);
    edicao.Post();
    // When the values equal the stored ones nothing is written, and the counters stay as they are.
    if (!pessoas.LinhaAlterada())
        return codigo;
    int mudados = 0;
    // Counted before Gravar, while the old values can still be compared. A new name and a new
    // state registration add 2 to TotalRegistrosGravar0175, although just one person changes.
    for (int i = 0; i < pessoas.FieldCount(); ++i)
        mudados += !(pessoas.Fields(i).OldValue() == pessoas.Fields(i).AsVariant());
    const int gravados = pessoas.Gravar();
    TotalRegistrosGravar += gravados;
    TotalRegistrosGravados += gravados;
    TotalRegistrosGravar0175 += mudados;
    TotalRegistrosGravados0175 += gravados0175;
    return codigo;
}

// ---- upkeep

bool TnUtilPessoa::InserirRegisro(const QString &inscrFederal)
{
    return !inscrFederal.isEmpty() && pessoas.InserirRegisro("INSCRFEDERAL", {inscrFederal}) && pessoas.Achou;
}

void TnUtilPessoa::LimparControle()
{
    // Starts afresh: counters, messages, the rows held and the next code are all reset.
    LimparControleVisual();
    pessoas.Limpar();
    proximoCodigo.Refresh();
}

void TnUtilPessoa::LimparControleVisual()
{
    // Resets just what is reported to the user; the persons that were loaded stay.
    TotalRegistrosGravar = TotalRegistrosGravados = TotalRegistrosGravar0175 = TotalRegistrosGravados0175 = 0;
    ListaErrosPessoa.clear();
}

void TnUtilPessoa::LimparCDS()
{
    // Persons and states are read anew afterwards, but counters, messages and the next code are
    // kept, unlike in LimparControle.
    pessoas.Limpar();
    ControleEstado().Refresh();
}

}
