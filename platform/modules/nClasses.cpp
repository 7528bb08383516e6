/*
 * Keeps the registry of module classes, and opens and closes the plug-ins that fill it.
 * AbrirPacote loads a library and hands a TnPacote to its IniciarPacote; classes, dictionary
 * entries and included libraries entered through that object leave an undo action, which its
 * destructor runs. Static TnClasseOferecida objects enter themselves in a list while their library
 * loads, and Declaracoes registers those that carry the package's name. Searches go through a map
 * of upper-case names, whose pointers refer to the objects that the class list owns.
 */
#include "nClasses.h"
#include "nConsultaDoCadastro.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nDMReport.h"
#include "nMudancasDasClasses.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <dlfcn.h>

namespace {

std::vector<std::unique_ptr<TnClasse>> classes;
// Keys are in upper case. The pointers stay valid while the list grows, because each class has an
// allocation of its own.
std::map<QString, TnClasse *> porNome;
// Goes up with each class entered or removed, so a value kept from earlier tells whether the
// registry has changed since.
int64_t mudancas = 0;

struct TnBiblioteca {
    QString Nome;
    void *Handle;
    std::unique_ptr<TnPacote> Pacote;
};
/// Those still open when the program ends stay: what they would take out may be gone before them.
std::vector<TnBiblioteca> &bibliotecas = *new std::vector<TnBiblioteca>;

/// Filled while libraries load, and never destroyed, since they leave it until the very end.
std::vector<const TnClasseOferecida *> &Ofertas()
{
    static auto *ofertas = new std::vector<const TnClasseOferecida *>;
    return *ofertas;
}

/// The file of a plug-in, or empty.
QString ArquivoDoPacote(const QString &nome)
{
    QString arquivo;
    // The loop doesn't stop at the first hit: when both folders have the file, the one in
    // ../plugins/ is taken.
    for (const char *pasta : {"plugins/", "../plugins/"})
        if (const QString possivel = PegarDiretorioArqProg() + QString::fromLatin1(pasta) + nome + ".so"; QFile::exists(possivel))
            arquivo = possivel;
    return arquivo;
}

QString LerRecurso(const QString &nome)
{
    QFile arquivo(nome);
    if (!arquivo.open(QIODevice::ReadOnly))
        throw Exception(QString("Falta o arquivo \"%1\" no pacote.").arg(nome));
    return QString::fromUtf8(arquivo.readAll());
}

}

void nRegisterClass(TnClasse classe)
{
    // Takes the name with a null pointer first; the pointer is filled in below, once the class has
    // been moved to its final place.
    const auto [item, nova] = porNome.try_emplace(classe.Nome.toUpper(), nullptr);
    if (!nova)
        throw Exception(QString("A classe \"%1\" já está registrada.").arg(classe.Nome));
    if (!classe.GerarPrincAction)
        classe.GerarPrincAction = GerarPrincActionDeclarado;
    // The kind stands behind a prefix of five letters: in "TnMobRRVendas" it is "RR". This has to
    // come before the general choice below, which fills Criar for whatever is left.
    if (!classe.Criar && classe.Nome.mid(5).startsWith("RR"))
        classe.Criar = FabricarDM<TnDMReport>;
    if (!classe.Criar)
        classe.Criar = classe.Declaracao.TipoObjeto == 3 ? FabricarDM<TnDMPowerParam> : FabricarDM<TnDMClientDataSet>;
    classe.Declaracao.Classe = classe.Nome;
    item->second = classes.emplace_back(std::make_unique<TnClasse>(std::move(classe))).get();
    ++mudancas;
}

void nUnRegisterClass(const QString &nome)
{
    const auto item = porNome.find(nome.toUpper());
    if (item == porNome.end())
        return;
    ParaCadaDM([&](TnDM &modulo) { // one takes its details with it
        if (!modulo.ClassName().compare(nome, Qt::CaseInsensitive))
            DestruirDM(&modulo);
    });
    // The comparison still needs item->second, so the entry in the map goes only after this.
    std::erase_if(classes, [&](const auto &classe) { return classe.get() == item->second; });
    porNome.erase(item);
    ++mudancas;
}

int64_t MudancasDasClasses() { return mudancas; }
const std::vector<std::unique_ptr<TnClasse>> &nClassList() { return classes; }

const TnClasse *ProcurarClasse(const QString &nome)
{
    const QString procurado = nome.trimmed().toUpper();
    const auto achar = [](const QString &chave) -> const TnClasse * {
        const auto item = porNome.find(chave);
        return item == porNome.end() ? nullptr : item->second;
    };
    if (const TnClasse *classe = achar(procurado))
        return classe;
    // The prefix has ten letters, so "REALTYMENUDMX" leaves "DMX" and is looked for as "TNMOBDMX".
    // Such a name isn't tried with a leading "T" afterwards.
    if (procurado.startsWith(u"REALTYMENU"))
        return achar("TNMOB" + procurado.mid(10));
    return achar(u'T' + procurado);
}

void GerarPrincActionDeclarado(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos)
{
    for (const TnMenuItem &item : classe.Declaracao.Menus) {
        if (!item.Modulo.Encontra(modulos))
            continue;
        TnAction acao;
        acao.Category = item.Category;
        acao.Caption = item.Caption;
        acao.Name = "act" + classe.Nome;
        acao.Classe = classe.Nome;
        acao.OnExecute = handler;
        acao.MenuIndex = item.Index;
        acao.MenuSeparador = item.Separador;
        acao.ShortCut = item.ShortCutStr;
        acao.ImageIndex = item.ImageIndex;
        acao.VerificaSelecao = classe.Declaracao.VerificaSelecao;
        acao.CriarMenu = item.CriarMenu;
        acao.ControlaDireito = item.ControlaDireito;
        acoes.Add(std::move(acao));
    }
}

void CriarActions(TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos)
{
    // GerarPrincAction is never null here: nRegisterClass puts the declared version where a class
    // brought none.
    for (const auto &classe : classes)
        classe->GerarPrincAction(*classe, acoes, handler, modulos);
}

// ---- plug-ins

TnPacote::~TnPacote()
{
    // Each action leaves the list before it runs, and what it captured is released at the end of
    // its turn, before the next one starts. Incluir relies on that release.
    while (!saidas.empty()) {
        const auto saida = std::move(saidas.back());
        saidas.pop_back();
        saida();
    }
}

/// A library's consultation and the registry of the same name find each other when the second of them comes.
static void CompletarPar(const QString &biblioteca, QString nome)
{
    // Swaps the two letters of the kind: "TNMOBDMBAIRRO" with "DC" becomes "TNMOBDCBAIRRO". A
    // class counts only if this library has a declaration file for it, so a namesake from
    // elsewhere is not paired.
    const auto achar = [&](const char *tipo) -> TnClasse * {
        const auto item = porNome.find(nome.toUpper().replace(5, 2, tipo));
        return item != porNome.end() && QFile::exists(QString(":/%1/%2.toml").arg(biblioteca, item->second->Nome)) ? item->second : nullptr;
    };
    if (const QString tipo = nome.mid(5, 2); tipo == "DC" || tipo == "DM")
        if (TnClasse *consulta = achar("DC"), *cadastro = achar("DM"); consulta && cadastro)
            CompletarConsulta(consulta->Declaracao, cadastro->Declaracao);
}

void TnPacote::Registrar(TnClasse classe)
{
    // Copied now, because the class is moved away below while the undo action still needs its
    // name.
    const QString nome = classe.Nome;
    const QString arquivo = QString(":/%1/%2.toml").arg(Nome, nome);
    if (QFile::exists(arquivo))
        classe.Declaracao = TnDeclaracao::Ler(nome, LerRecurso(arquivo));
    nRegisterClass(std::move(classe));
    // Comes after the registration on purpose: if the name was refused as taken, an undo action
    // would remove the class that rightly holds it.
    AoSair([nome] { nUnRegisterClass(nome); });
    CompletarPar(Nome, nome);
}

TnClasseOferecida::TnClasseOferecida(const char *biblioteca, const char *nome, std::unique_ptr<TnDM> (*criar)())
    : Biblioteca(biblioteca), Nome(nome), Criar(criar)
{
    Ofertas().push_back(this);
}

TnClasseOferecida::~TnClasseOferecida() { std::erase(Ofertas(), this); }

void TnPacote::Declaracoes()
{
    // Sorted by upper-case name. A multimap keeps two offers of the same name, so the second one
    // reaches nRegisterClass and is refused there; a map would drop it silently.
    std::multimap<QString, TnClasse> proprias;
    for (const TnClasseOferecida *oferta : Ofertas())
        if (Nome == oferta->Biblioteca)
            proprias.emplace(QString(oferta->Nome).toUpper(), TnClasse{oferta->Nome, {}, oferta->Criar});
    for (const QString &arquivo : QDir(":/" + Nome).entryList({"T*.toml"}, QDir::Files | QDir::CaseSensitive)) {
        const QString nome = QFileInfo(arquivo).baseName();
        // A file becomes a class by itself only if neither an offer nor a registered class has its
        // name. Its Criar stays empty, and nRegisterClass chooses one by name and declaration.
        if (!proprias.contains(nome.toUpper()) && !porNome.contains(nome.toUpper()))
            proprias.emplace(nome.toUpper(), TnClasse{nome});
    }
    for (auto &[nome, classe] : proprias)
        Registrar(std::move(classe));
}

void TnPacote::Incluir(const QString &biblioteca)
{
    // Weak pointers, so this map keeps no library's entries alive. After the last plug-in that
    // holds them has closed, the next request builds them anew.
    static std::map<QString, std::weak_ptr<TnPacote>> incluidas;
    std::shared_ptr<TnPacote> pacote = incluidas[biblioteca].lock();
    if (!pacote) {
        pacote = std::make_shared<TnPacote>(biblioteca);
        pacote->Declaracoes();
        incluidas[biblioteca] = pacote;
    }
    // The action does nothing when run; it exists for its capture, which holds a share of the
    // package until this plug-in leaves.
    AoSair([pacote] {});
}

void TnPacote::Dicionario(const QString &arquivo)
{
    const QString nome = QString(":/%1/%2").arg(Nome, arquivo);
    ::Dicionario().Carregar(nome, LerRecurso(nome));
    AoSair([nome] { ::Dicionario().Retirar(nome); });
}

bool PacoteExiste(const QString &nome) { return !ArquivoDoPacote(nome).isEmpty(); }

void AbrirPacote(const QString &pedido)
{
    // Cuts at the first dot, so "ledgerdesk.so" and "ledgerdesk" name the same plug-in and the
    // test for an open one finds both.
    const QString nome = QFileInfo(pedido).completeBaseName().isEmpty() ? pedido : QFileInfo(pedido).baseName();
    if (std::ranges::any_of(bibliotecas, [&](const TnBiblioteca &b) { return b.Nome == nome; }))
        return;
    const QString arquivo = ArquivoDoPacote(nome);
    if (arquivo.isEmpty())
        throw Exception(QString("O pacote \"%1\" não foi encontrado.").arg(nome));
    // RTLD_NOW resolves the library's functions at once, so a missing one fails here with a
    // message and not at its first call. The library's static offers are made during this call,
    // before IniciarPacote asks for them.
    void *handle = dlopen(QFile::encodeName(arquivo).constData(), RTLD_NOW);
    if (!handle)
        throw Exception(QString("O pacote \"%1\" não pôde ser aberto: %2").arg(nome, QString::fromLocal8Bit(dlerror())));
    auto pacote = std::make_unique<TnPacote>(nome);
    try {
        const auto iniciar = reinterpret_cast<void (*)(TnPacote &)>(dlsym(handle, "IniciarPacote"));
        if (!iniciar)
            throw Exception("não é um pacote da suíte.");
        iniciar(*pacote);
    } catch (const std::exception &erro) {
        // Copied while the library is still loaded, since the exception may be of a type whose
        // code lies in it.
        const QString motivo = MensagemDe(erro);
        pacote.reset(); // what it had entered goes before its code does
        dlclose(handle);
        throw Exception(QString("O pacote \"%1\" não pôde ser aberto: %2").arg(nome, motivo));
    }
    bibliotecas.push_back({nome, handle, std::move(pacote)});
}

void FecharPacote(const QString &nome)
{
    const auto biblioteca = std::ranges::find(bibliotecas, nome, &TnBiblioteca::Nome);
    if (biblioteca == bibliotecas.end())
        return;
    // Destroys the open modules of its classes and runs the undo actions. Both may need functions
    // inside the library, so dlclose has to wait.
    biblioteca->Pacote.reset();
    dlclose(biblioteca->Handle);
    bibliotecas.erase(biblioteca);
}

QStringList PacotesAbertos()
{
    QStringList nomes;
    for (const TnBiblioteca &biblioteca : bibliotecas)
        nomes << biblioteca.Nome;
    return nomes;
}
