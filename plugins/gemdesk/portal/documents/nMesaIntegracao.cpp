/*
 * Shows the portal's documents in a grid and carries them into the registry that the first
 * document names. Typing a row opens a registry record and fills it; a successful post marks the
 * row as integrated, but the record only waits until Gravar writes all of them or Descartar drops
 * them. Handlers wrapped around the registry's own events keep both sides in step, whether the
 * post comes from the batch run or from a person in the form. They share emCurso, the grid row
 * that the open record belongs to, and linhas, which holds each row's document, registry bookmark
 * and written state.
 */
#include "nMesaIntegracao.h"
#include "nCadastroVyk.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nPrograma.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include "nUtilPelvo.h"
#include <QDir>

using namespace nDocumentoPelvo;

namespace nMesaIntegracao {
namespace {

QString PastaDasImagens() { return PegarDirTemp() + "integracao-nomra-imagens/"; }

bool EhImagem(const TField &campo) { return campo.DataType == ftBlob && campo.Definicao.TipoControle == ntcImage; }

/// A picture on the portal: "id;.jpg;size".
struct TnImagemDescricao {
    // "15;.jpg;2048" gives the id "15" and the extension ".jpg"; the size is not used.
    explicit TnImagemDescricao(const QString &texto)
        : Id(texto.section(u';', 0, 0).trimmed()), Extensao(texto.section(u';', 1, 1).trimmed())
    {}
    bool Serve() const { return !Id.isEmpty() && InStrArray(Extensao, {".jpg", ".jpeg", ".bmp", ".png"}); }
    // The path follows from the description alone, so the download and the later typing arrive at
    // the same file without passing it on.
    QString Arquivo() const { return PastaDasImagens() + NomeArquivoSeguro(Id + Extensao); }
    QString Id, Extensao;
};

// While it lives, a dialog becomes an exception with the dialog's text, so a batch run doesn't
// stop to wait for an answer. The destructor puts the previous one back, so instances must end in
// the reverse order of their creation.
class TnMensagemEhErro : public TnInterlocutor {
public:
    TnMensagemEhErro() : anterior(SetInterlocutor(this)) {}
    ~TnMensagemEhErro() override { SetInterlocutor(anterior); }
    int MessageDlg(const QString &texto, TnTipoDialogo, const QStringList &, int) override { throw Exception(texto); }

private:
    TnInterlocutor *anterior;
};

/// Puts a handler around the one that an event has.
template <class Novo> void Envolver(TnClientDataSet::Evento &evento, Novo novo)
{
    // The capture copies the old handler before the assignment replaces it. The new one receives
    // it as a callable and decides when it runs; an event that had none gets a callable that does
    // nothing.
    evento = [proprio = evento, novo](TnClientDataSet &dados) {
        novo([&] {
            if (proprio)
                proprio(dados);
        });
    };
}

}

// ---- opening

TnMesaIntegracao::TnMesaIntegracao(TnClientDataSet &grade, TnDocumentos documentos, const TnMestre &mestre) : grade(grade)
{
    // The list must not be empty. The registry has to be open before the grid's fields are made,
    // since they are copied from it, and the fields must exist before the rows.
    AbrirCadastro(documentos.front(), mestre);
    // One edit among the documents puts the whole batch into edit mode, provided the registry can
    // search for contracts.
    edicao = dynamic_cast<IBuscaContrato *>(cadastro.get()) && std::ranges::any_of(documentos, &TnDocumentoPelvo::EhEdicao);
    AssumirEventos();
    CriarCampos();
    for (TnDocumentoPelvo &documento : documentos)
        Incluir(std::move(documento), mestre);
    grade.BeforeDelete = [this](auto &) { DevolverRegistro(); };
}

TnMesaIntegracao::~TnMesaIntegracao()
{
    // The registry goes first, as its handlers use this object and the grid's rows. The grid
    // outlives this object, so the handler that captured it must be removed.
    cadastro.reset();
    grade.BeforeDelete = nullptr;
    grade.LimparCampos();
}

void TnMesaIntegracao::AbrirCadastro(const TnDocumentoPelvo &primeiro, const TnMestre &mestre)
{
    cadastro = ExigirDMNovo<TnDMClientDataSet>(primeiro.Dm);
    if (cadastro->PegarTipoObjeto() != 1)
        throw Exception(QString("%1 não é um cadastro.").arg(cadastro->Caption()));
    ExigirDireitoEm(*cadastro, ndLer);
    // It works for the documents' company, whichever is chosen in the program.
    const QStringList doMestre = SepararNomes(mestre.ChavesTabelaMaster);
    // The master's value goes before the document's; with neither, the program's choice stays.
    // Names are compared in upper case, so the master's must be given that way.
    for (const QString &nome : SepararNomes(cadastro->PegarVerificaSelecao().toUpper()))
        if (doMestre.contains(nome))
            cadastro->SetEscolha(nome, mestre.ChavesTabelaMasterValores[size_t(doMestre.indexOf(nome))]);
        else if (!primeiro.Valor(nome).isEmpty())
            cadastro->SetEscolha(nome, primeiro.Valor(nome));
    cadastro->PerfCadNaoTrazNadaManual = nmfDemanda;
    cadastro->nClientDataSetOpen();
    cadastro->CriarForm();
    cadastro->ConfigurarActionForm({nActFExcluir, nActFAtualizar, nActFConsultar}, false);
}

void TnMesaIntegracao::AssumirEventos()
{
    TnClientDataSet &dados = Registros();
    // Without its OnGravar, a post leaves the record waiting in the registry. The handler is kept
    // for Gravar, which calls it for all records at once.
    gravar = std::exchange(dados.OnGravar, nullptr);
    Envolver(dados.AfterInsert, [this](auto proprio) {
        proprio();
        // Only a pending row takes the new record. One begun while the grid stands on an
        // integrated or discarded row belongs to no row.
        emCurso = Estado() == Nao ? std::optional(grade.GetBookmark()) : std::nullopt;
    });
    Envolver(dados.AfterEdit, [this](auto proprio) {
        proprio();
        // An edited record is traced back to its row by bookmark. None is found for a contract
        // that has just been looked up, which is why Digitar sets emCurso itself.
        const auto dona =
            std::ranges::find_if(linhas, [&](const auto &linha) { return linha.second.Registro == Registros().GetBookmark(); });
        emCurso = dona == linhas.end() ? std::nullopt : std::optional(dona->first);
    });
    Envolver(dados.AfterCancel, [this](auto proprio) {
        proprio();
        emCurso.reset();
    });
    Envolver(dados.BeforePost, [this](auto proprio) {
        const auto dona = emCurso; // the person may have moved on in the grid
        try {
            // The mark was copied beforehand because a cancel inside the registry's handler clears
            // emCurso. An abort that leaves the record in edit is a plain refusal; only one that
            // has left edit mode counts as taken over. Both are thrown on, so that the post stops.
            proprio();
        } catch (const EAbort &) {
            // The admission of an employee takes the record into tables of its own, and gives the post up.
            if (cadastro->ClassName().contains("nFpaDMFuncionarioINS") && !Registros().Editando() && dona && grade.GotoBookmark(*dona))
                Anotar(Sim, QString());
            throw;
        }
        // Checked after the registry's handler, to judge the key as that handler leaves it.
        ConferirChave();
    });
    Envolver(dados.AfterPost, [this](auto proprio) {
        // Marks the row before the registry's own handler runs, as that one may begin another
        // record and so change emCurso.
        Integrou();
        proprio();
    });
    Envolver(dados.AfterRefresh, [this](auto proprio) {
        RegistrosPerdidos();
        proprio();
    });
}

std::vector<TField *> TnMesaIntegracao::CamposDoCadastro() const
{
    std::vector<TField *> campos;
    for (int i = 0; i < Registros().FieldCount(); ++i)
        if (!Registros().Fields(i).Calculado)
            campos.push_back(&Registros().Fields(i));
    return campos;
}

void TnMesaIntegracao::CriarCampos()
{
    const auto proprio = [this](const char *nome, const char *rotulo = nullptr) {
        TField &campo = grade.AddField(nome, ftString);
        campo.DisplayLabel = rotulo;
        campo.Visible = rotulo != nullptr;
        campo.Definicao.ReadOnly = true;
    };
    grade.LimparCampos();
    grade.nLogChanges = false;
    proprio("_Integrado", "Integrado?");
    proprio("_VinculosIntegrados", "Vínculos Integrado?");
    proprio("_childrens");
    // Apart from decimals the columns are texts, because they hold what the portal sent. A
    // picture's column holds its description, not the image.
    for (const TField *origem : CamposDoCadastro()) {
        TField &campo = origem->DataType == ftFMTBcd ? grade.AddField(origem->FieldName, ftFMTBcd, 0, origem->DecimalCount)
                                                     : grade.AddField(origem->FieldName, ftString, EhImagem(*origem) ? 150 : origem->Size);
        campo.DisplayLabel = origem->Caption();
        campo.Visible = origem->Visible && origem->Definicao.PasswordChar.isEmpty();
        campo.Definicao.PasswordChar = origem->Definicao.PasswordChar;
    }
    proprio("_Erro", "Erro");
    proprio("documentId");
    if (edicao)
        proprio("camposEditar");
    grade.CreateDataSet();
}

void TnMesaIntegracao::Incluir(TnDocumentoPelvo documento, const TnMestre &mestre)
{
    TnLinha linha{std::move(documento)};
    TnEdicao nova(grade, TnEdicao::Nova);
    grade["_Integrado"] = Nao;
    grade["_VinculosIntegrados"] = Nao;
    grade["_childrens"] = linha.Documento.Valor("childrens");
    grade["documentId"] = linha.Documento.Id;
    if (edicao)
        grade["camposEditar"] = linha.Documento.CamposEditar;
    for (const TField *origem : CamposDoCadastro()) {
        TField &campo = grade[origem->FieldName];
        const QString texto = linha.Documento.Valor(campo.FieldName);
        // A decimal sent as text has points between thousands: "1.234,56" becomes "1234,56". In a
        // JSON number the point is the decimal sign and must stay.
        const bool digitado = linha.Documento.Valores.value(campo.FieldName.toUpper()).isString();
        try {
            if (!texto.isEmpty())
                campo = campo.DataType == ftFMTBcd && digitado ? QString(texto).remove(u'.') : texto;
        } catch (const Exception &) {
            // A value that the column refuses is kept aside, so that DigitarCampo can try it on
            // the registry and the error is reported there.
            linha.Ilegiveis[&campo] = texto;
        }
    }
    // Comes after the document's values, so that the master's key wins over them.
    CopiarChavesDoMestre(mestre);
    nova.Post();
    // The bookmark is taken after the post and is the key under which the row is found from here
    // on.
    linhas[grade.GetBookmark()] = std::move(linha);
}

/// The registry's key begins with that of the master when one of its parts links to it.
void TnMesaIntegracao::CopiarChavesDoMestre(const TnMestre &mestre)
{
    const QStringList chave = SepararNomes(cadastro->ChavePrimaria());
    const auto liga = [&](const QString &nome) {
        return cadastro->PegarDefinicao(nome).LinkKeyFields.toUpper() == mestre.ChavesTabelaMaster;
    };
    // Copies the master's values by position into the first parts of the key; the smaller of the
    // two sizes keeps the index inside both lists.
    if (!mestre.ChavesTabelaMaster.isEmpty() && std::ranges::any_of(chave, liga))
        for (size_t i = 0; i < std::min(mestre.ChavesTabelaMasterValores.size(), size_t(chave.size())); ++i)
            grade[chave[qsizetype(i)]] = mestre.ChavesTabelaMasterValores[i];
}

// ---- pictures

void TnMesaIntegracao::BaixarImagens(TnFraProgresso &progresso)
{
    // Keyed by file, so a picture used in several rows is fetched once, and files already in the
    // folder are left out.
    std::map<QString, QString> faltam; // ids by file
    for (const TField *campo : CamposDoCadastro())
        if (EhImagem(*campo))
            grade.EmTodas([&] {
                if (const TnImagemDescricao imagem(grade[campo->FieldName].AsString()); imagem.Serve() && !QFile::exists(imagem.Arquivo()))
                    faltam[imagem.Arquivo()] = imagem.Id;
            });
    if (faltam.empty())
        return;
    progresso.ConfigurarProgressoTotal(0, int(faltam.size()), "Fazendo download de imagens...");
    try {
        // The first failure ends the downloads with a warning. The rows can still be integrated,
        // as DigitarCampo passes over a picture whose file is not there.
        for (const auto &[arquivo, id] : faltam) {
            nUtilPelvo::BaixarArquivoPelvo(id, arquivo);
            progresso.IncProgressoTotal();
        }
    } catch (const Exception &) {
        nMessageDlg("Ocorreu um problema ao conectar o Vyk para efetuar o download das imagens associadas aos registros selecionados. \r\n"
                    "Verifique sua conexão.",
                    mtWarning, {"OK"});
    }
}

void TnMesaIntegracao::ApagarImagens() { QDir(PastaDasImagens()).removeRecursively(); }

// ---- typing

void TnMesaIntegracao::Digitar()
{
    if (grade.IsEmpty())
        return;
    grade.CheckBrowseMode();
    Registros().Cancel();
    // An integrated row is not typed again: its waiting or written record is opened for
    // correction, if it can still be found.
    if (Estado() == Sim) {
        if (Posicionar())
            Registros().Edit();
        return;
    }
    if (edicao) {
        BuscarContrato();
        Registros().Edit();
    } else {
        Registros().Append();
    }
    // Must follow Edit or Append, whose handlers set emCurso themselves and clear it for a
    // contract not yet tied to a row.
    emCurso = grade.GetBookmark();
    QString erros;
    // Errors are gathered over all fields, so that they are reported together and the other fields
    // are filled in all the same.
    for (TField *campo : CamposDoCadastro())
        try {
            DigitarCampo(*campo);
        } catch (const Exception &erro) {
            erros += QString("Erro campo '%1': %2\r\n\r\n").arg(campo->Caption(), erro.Message());
        }
    if (!erros.isEmpty())
        throw Exception(erros);
}

void TnMesaIntegracao::BuscarContrato()
{
    const QString empresa = grade["CODIGOEMPRESA"].AsString(), contrato = grade["CODIGOFUNCCONTR"].AsString();
    const QString chave = QString("CODIGOEMPRESA=%1;CODIGOFUNCCONTR=%2").arg(VarToIntDef(empresa)).arg(VarToIntDef(contrato));
    if (!dynamic_cast<IBuscaContrato &>(*cadastro).BuscarContrato(chave, true))
        throw Exception(QString("Contrato %1 (empresa %2) inexistente").arg(contrato, empresa));
}

void TnMesaIntegracao::DigitarCampo(TField &campo)
{
    auto *ganchos = dynamic_cast<IIntegracaoCampo *>(cadastro.get());
    // AntesIntegrar is called even for a field that is then skipped; DepoisIntegrar only when the
    // field was gone through.
    if (ganchos)
        ganchos->AntesIntegrar(campo);
    const TField &origem = grade[campo.FieldName];
    // The text kept aside counts only while the grid's field is null, so a value entered there
    // later takes precedence.
    const auto ilegivel = origem.IsNull() ? Linha().Ilegiveis.find(&origem) : Linha().Ilegiveis.end();
    const Variant valor = ilegivel == Linha().Ilegiveis.end() ? origem.AsVariant() : ilegivel->second;
    // An edit touches just the fields listed in camposEditar, joined by "|"; a new record takes
    // each field that has a value.
    if (edicao ? !grade["camposEditar"].AsString().split(u'|').contains(campo.FieldName.toUpper()) : valor.IsNull())
        return;
    const QString texto = valor.AsString();
    if (EhImagem(campo)) {
        if (const TnImagemDescricao imagem(texto); imagem.Serve() && QFile::exists(imagem.Arquivo()))
            campo = LerBytesDoArquivo(imagem.Arquivo());
    } else if (!texto.trimmed().isEmpty()) { // a blank never clears what is stored
        // A field with its own OnSetText gets the text as if it were typed; otherwise the value is
        // assigned, formatted first when there is an edit mask.
        if (campo.OnSetText)
            campo.SetText(texto);
        else
            campo = campo.Definicao.EditMask.isEmpty() ? valor : Variant(FormatarConteudoMascara(texto, campo.Definicao.EditMask));
    }
    if (ganchos)
        ganchos->DepoisIntegrar(campo);
}

bool TnMesaIntegracao::Posicionar() { return Linha().Registro && Registros().GotoBookmark(*Linha().Registro); }

void TnMesaIntegracao::Integrar()
{
    if (grade.IsEmpty() || Estado() == Sim)
        return;
    try {
        Digitar();
        Registros().Post();
    } catch (const Exception &erro) {
        // A post may throw although the row was marked as integrated, as in the admission of an
        // employee, and that mark must not be overwritten. Line breaks become tabs to keep the
        // error on one line.
        if (Estado() != Sim)
            Anotar(Nao, QString(erro.Message()).replace("\r\n", "\t").replace(u'\n', u'\t'));
        Registros().Cancel();
    }
}

void TnMesaIntegracao::IntegrarPendentes(TnFraProgresso &progresso)
{
    // Held until the method ends, so that questions raised while posting end up as errors in their
    // rows.
    const TnMensagemEhErro semMensagens;
    Registros().Cancel();
    // This registry starts each run empty. Forgetting the records turns their unwritten rows back
    // to pending, so the loop below integrates them again.
    if (cadastro->ClassName() == "TnFpaDMEventoVariavelVYK" && !grade.IsEmpty()) {
        Registros().EmptyDataSet();
        RegistrosPerdidos();
    }
    progresso.ConfigurarProgressoTotal(grade, "Criando registros ...");
    const TnSemControles semControles(grade);
    // A row that fails stays pending with its error, and the loop goes on with the next.
    grade.ForEach([&] {
        if (Estado() == Nao)
            Integrar();
        progresso.IncProgressoTotal();
    });
}

/// The registry numbers by what the database has, and knows nothing of the records that wait. One whose key is taken must be
/// refused now: later it would keep all the others from being written.
void TnMesaIntegracao::ConferirChave()
{
    const QStringList chave = SepararNomes(cadastro->ChavePrimaria());
    if (Registros().State() != dsInsert || chave.isEmpty())
        return;
    TField &codigo = cadastro->Campo(chave.last());
    // The number may be moved on only when the registry assigns it and the document brought none;
    // a code that was sent is refused instead. The grid first returns to the record's own row,
    // since the person may have left it.
    bool numerado = cadastro->DMAutoIncrementarCheck(codigo);
    if (emCurso && grade.GotoBookmark(*emCurso))
        numerado &= grade[codigo.FieldName].IsNull();
    // With 7 as the last code stored and 8 already waiting, a proposed 8 is found taken and
    // becomes 9.
    while (ChaveOcupada(chave)) {
        if (!numerado)
            throw EnField(codigo, "Já existe um registro com este código.");
        codigo = codigo.AsInteger() + 1;
    }
}

bool TnMesaIntegracao::ChaveOcupada(const QStringList &chave) const
{
    const auto ler = [&] {
        VariantList valores;
        for (const QString &nome : chave)
            valores.push_back(cadastro->Campo(nome).AsVariant());
        return valores;
    };
    // ler() reads the current record, so the key must be taken before EmTodas moves through the
    // others.
    const VariantList valores = ler();
    bool ocupada = false;
    Registros().EmTodas([&] { ocupada |= ler() == valores; });
    TFieldsWhere onde;
    const QString tabela = cadastro->Campo(chave.first()).Tabela;
    // The database is asked only when all key parts come from one known table. Otherwise the
    // answer rests on the waiting records alone.
    for (const QString &nome : chave)
        if (const TField &campo = cadastro->Campo(nome); !tabela.isEmpty() && campo.Tabela == tabela)
            onde.Add(campo.Origem, campo.AsVariant());
        else
            return ocupada;
    return ocupada || PegarTemRegistro(tabela, onde.Condicao, onde.Valores);
}

void TnMesaIntegracao::Integrou()
{
    // Taken and cleared at once, so that a later post can't be credited to this row. Without a
    // mark the record belongs to no row, and the grid stays as it is.
    const auto marca = std::exchange(emCurso, {});
    if (!marca || !grade.GotoBookmark(*marca))
        return;
    Linha().Registro = Registros().GetBookmark();
    TnEdicao copia(grade);
    // Brings back what the registry filled in or changed, such as a new number. Blobs are left
    // out, as the grid keeps the picture's description there.
    for (const TField *campo : CamposDoCadastro())
        if (campo->DataType != ftBlob)
            grade[campo->FieldName] = campo->DataType == ftFMTBcd || campo->IsNull() ? campo->AsVariant() : campo->AsString();
    copia.Post();
    Anotar(Sim, QString());
}

// ---- marks

void TnMesaIntegracao::Anotar(const QString &estado, const std::optional<QString> &erro)
{
    TnEdicao anotacao(grade);
    grade["_Integrado"] = estado;
    // No value leaves the earlier error standing, while an empty text clears it.
    if (erro)
        grade["_Erro"] = *erro;
    anotacao.Post();
}

void TnMesaIntegracao::DevolverRegistro()
{
    Registros().Cancel();
    if (Estado() != Sim)
        return;
    // Runs before a row is deleted too, where this exception prevents the deletion. Only a record
    // that still waits can be reverted; one already written, or no longer found, is refused.
    if (Linha().Gravada || !Posicionar())
        throw Exception("O registro já foi gravado: só pode ser excluído diretamente no cadastro.");
    Registros().RevertRecord();
    Linha().Registro.reset();
}

void TnMesaIntegracao::Marcar(const QString &estado)
{
    if (grade.IsEmpty())
        return;
    // An integrated row has to be set back to pending first, which takes its record out of the
    // registry.
    if (Estado() == Sim && estado == Descartado)
        throw Exception("Um registro integrado não pode ser descartado.");
    DevolverRegistro();
    Anotar(estado, estado == Descartado ? std::optional<QString>("Registro descartado") : std::nullopt);
}

void TnMesaIntegracao::MarcarTodas(const QString &de, const QString &para)
{
    const TnSemControles semControles(grade);
    grade.ForEach([&] {
        if (Estado() == de)
            Marcar(para);
    });
}

/// The registry has let go of its rows, and of those that were waiting.
void TnMesaIntegracao::RegistrosPerdidos()
{
    TnClientDataSet todas;
    // Works on a clone, so that the grid's current row doesn't move.
    todas.CloneCursor(grade);
    // The exchange stands first in the condition, so that each bookmark is forgotten, also those
    // of written rows. These keep their mark as integrated.
    for (auto &[marca, linha] : linhas)
        if (std::exchange(linha.Registro, {}) && !linha.Gravada && todas.GotoBookmark(marca)) {
            TnEdicao volta(todas);
            todas["_Integrado"] = Nao;
            volta.Post();
        }
}

int TnMesaIntegracao::Quantas(const QString &estado) const
{
    int quantas = 0;
    grade.EmTodas([&] { quantas += Estado() == estado; });
    return quantas;
}

// ---- ending

void TnMesaIntegracao::Gravar()
{
    auto *proprio = dynamic_cast<ICadastroVyk *>(cadastro.get());
    if (proprio)
        proprio->GravarPendentes();
    else if (gravar)
        gravar(Registros());
    else
        throw Exception(QString("%1 não grava os seus registros.").arg(cadastro->Caption()));
    // Reached only when writing threw nothing, so after a failure no further row counts as
    // written.
    grade.EmTodas([this] { Linha().Gravada = Estado() == Sim; });
    if (!proprio)
        cadastro->DepoisImportar();
    AtualizarDM(cadastro->CadCons());
}

void TnMesaIntegracao::Descartar()
{
    Registros().Cancel();
    if (auto *proprio = dynamic_cast<ICadastroVyk *>(cadastro.get()))
        proprio->DescartarPendentes();
    else
        Registros().CancelUpdates();
    // The dropped records' rows become pending again and can be integrated anew.
    RegistrosPerdidos();
}

std::vector<std::pair<TnDocumentoPelvo, QString>> TnMesaIntegracao::Concluidos(bool semVinculos) const
{
    std::vector<std::pair<TnDocumentoPelvo, QString>> concluidos;
    grade.EmTodas([&] {
        // Discarded rows are always included, with their _Erro text. A written row is held back
        // while linked records are pending, unless semVinculos is set.
        if (const TnLinha &linha = linhas.at(grade.GetBookmark());
            Estado() == Descartado || (linha.Gravada && (semVinculos || !VinculosPendentes())))
            concluidos.emplace_back(linha.Documento, grade["_Erro"].AsString());
    });
    return concluidos;
}

bool TnMesaIntegracao::VinculosPendentes() const
{
    // The linked records are parsed last, only for integrated rows whose links are not yet marked
    // as done.
    return Estado() == Sim && grade["_VinculosIntegrados"].AsString() != Sim
        && !AjustarJsonChildrens(grade["_childrens"].AsString()).empty();
}

int TnMesaIntegracao::ComVinculosPendentes(bool soGravadas) const
{
    int quantas = 0;
    grade.EmTodas([&] { quantas += (!soGravadas || linhas.at(grade.GetBookmark()).Gravada) && VinculosPendentes(); });
    return quantas;
}

QString TnMesaIntegracao::ExportarCadastrosParaCSV() const
{
    QStringList texto;
    // Reads captions and values through the same column filter, so that header and rows line up.
    // Password columns are left out, and quotes inside a text are doubled: a"b is written as
    // "a""b".
    const auto escrever = [&](QString (TField::*ler)() const) {
        QStringList colunas;
        for (int i = 0; i < grade.FieldCount(); ++i)
            if (const TField &campo = grade.Fields(i);
                !InStrArray(campo.FieldName, {"_childrens", "documentId"}) && campo.Definicao.PasswordChar.isEmpty())
                colunas << u'"' + (campo.*ler)().replace("\"", "\"\"") + u'"';
        texto << colunas.join(u';');
    };
    escrever(&TField::Caption);
    for (int i = 0; i < grade.RecordCount(); ++i)
        grade.NaPosicao(i, [&] { escrever(&TField::AsString); });
    return texto.join("\r\n");
}

}
