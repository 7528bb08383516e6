/*
 * Stores an address as a row of ENDERECO that names its municipality, district, kind of street and
 * street by their codes. AtualizarOuInserirEndereco takes over an equal row, updates its own or
 * adds a new one, depending on how many records use the row; TnNomes finds the codes of the names
 * and adds those that are new. The writes share one transaction. A failure also has to be undone
 * in memory, in the caches and in CodigoEndereco, because the database can't take those back.
 */
#include "realtymenuEntidadeEndereco.h"
#include "nDialogos.h"
#include "nSQLTexto.h"
#include "nExcecoes.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace realtymenuEntidadeEndereco {

namespace {

struct TnAbreviatura {
    QStringView Texto, Tipo;
};
// Compared with the whole text in capitals, not with its beginning: "av" becomes "AVENIDA", while
// "AVE" is in no entry and stays "AVE".
constexpr TnAbreviatura Abreviaturas[] = {
    {u"AV", u"AVENIDA"},  {u"AV.", u"AVENIDA"},  {u"AVEN", u"AVENIDA"}, {u"AVIN", u"AVENIDA"},  {u"AVINIDA", u"AVENIDA"},
    {u"ROD", u"RODOVIA"}, {u"R.", u"RUA"},       {u"R ", u"RUA"},       {u"TRAV", u"TRAVESSA"}, {u"TRAV.", u"TRAVESSA"},
    {u"LAD", u"LADEIRA"}, {u"LAD.", u"LADEIRA"}, {u"EST", u"ESTAÇÃO"},  {u"EST.", u"ESTAÇÃO"},
};

/// Finds names in the three tables of a code and a name, and adds new ones.
class TnNomes {
public:
    // Searches by the adjusted name but stores a new one as it was given. A cache replaces the
    // search in the database, so it must hold the whole table, keyed by adjusted name and with the
    // code in its first field; a name missing there is added as new.
    int64_t PegarCodigo(const QString &tabela, const QString &campoCodigo, const QString &campoNome, const QString &nome,
                        TnClientDataSet *cache)
    {
        const QString ajustado = TnEndereco::AjustarTexto(nome);
        if (cache) {
            if (cache->FindKey({ajustado}))
                return cache->Fields(0).AsInteger();
        } else {
            const Variant codigo =
                PegarValorCampo(tabela, QString("min(%1)").arg(campoCodigo), F_COLLATEBR(campoNome) + " = F_COLLATEBR(:NOME)", {ajustado});
            if (!codigo.IsNull())
                return codigo.AsInteger();
        }
        const int64_t codigo = IncluirComProximoCodigo(
            tabela, campoCodigo, {}, {}, [&](int64_t novo) { InsertRegistro(tabela, campoCodigo + ", " + campoNome, {novo, nome}); });
        // The cache learns the new name so that the next address finds it and doesn't add it
        // again. The note in incluidos lets Desfazer remove exactly these entries and leave those
        // that were loaded before.
        if (cache) {
            cache->AppendRecord({codigo, ajustado});
            incluidos.push_back({cache, ajustado});
        }
        return codigo;
    }

    /// The database has taken them back: no later address may use their codes.
    void Desfazer()
    {
        for (const auto &[cache, ajustado] : incluidos)
            if (cache->FindKey({ajustado}))
                cache->Delete();
    }

private:
    // The caches belong to the caller and must outlive this object.
    std::vector<std::pair<TnClientDataSet *, QString>> incluidos;
};

// Complement and remarks don't take part in the comparison. A missing CEP counts as an empty one.
// Of several equal rows the lowest code is taken, and 0 means that there is none.
int64_t ProcurarIgual(const TnEndereco &endereco)
{
    return PegarValorCampo(
               "ENDERECO E join TIPOLOGRADORO T on T.CODIGOTIPOLOGRADORO = E.CODIGOTIPOLOGRADORO "
               "join LOGRADORO L on L.CODIGOLOGRADORO = E.CODIGOLOGRADORO join BAIRRO B on B.CODIGOBAIRRO = E.CODIGOBAIRRO "
               "join MUNICIPIO M on M.CODIGOMUNICIPIO = E.CODIGOMUNICIPIO",
               "min(E.CODIGOENDERECO)",
               "F_COLLATEBR(T.DSTIPOLOGRADORO) = F_COLLATEBR(:TIPO) and F_COLLATEBR(L.NOMELOGRADORO) = F_COLLATEBR(:LOGRADOURO) "
               "and F_COLLATEBR(B.NOMEBAIRRO) = F_COLLATEBR(:BAIRRO) and M.SIGLAESTADO = :ESTADO and M.CODIGOMUNIC = :MUNICIPIO "
               "and coalesce(E.CEP, '') = :CEP",
               {TnEndereco::AjustarTexto(endereco.DescrTipoLograd()), TnEndereco::AjustarTexto(endereco.DescrLograd),
                TnEndereco::AjustarTexto(endereco.NomeBairro), endereco.SiglaEstado, endereco.CodigoMunic, endereco.Cep})
        .AsInteger();
}

// One use may be that of the address being edited; from two on, a change would also alter somebody
// else's address. A person and a property with the same code already make 2. A further table that
// refers to ENDERECO has to be added to this list.
bool UsadoPorVarios(int64_t endereco)
{
    const QString condicao = "CODIGOENDERECO = :ENDERECO";
    int64_t usos = 0;
    for (const char *tabela : {"AGENCIA", "PESSOAENDERECO", "IMOVEL", "EMPREENDIMENTO"})
        usos += PegarQtdRegistro(tabela, condicao, {endereco});
    return usos > 1;
}

}

QString TnTipoLogradouro::MapearDescrLogradouro(const QString &texto)
{
    const QString tipo = texto.toUpper();
    for (const TnAbreviatura &abreviatura : Abreviaturas)
        if (tipo == abreviatura.Texto)
            return abreviatura.Tipo.toString();
    return tipo;
}

QString TnEndereco::AjustarTexto(const QString &texto) { return LimparString(texto.toUpper()); }

bool TnEndereco::AtualizarOuInserirEndereco()
{
    // An incomplete address is no error: nothing is stored and CodigoEndereco stays as it was. So
    // true means that nothing failed, not that a row was written.
    for (const QString &texto : {NomeBairro, tipoLogradouro, DescrLograd, SiglaEstado})
        if (Trim(texto).isEmpty())
            return true;
    if (CodigoMunic <= 0)
        return true;

    // Kept before the search below, which may already change CodigoEndereco.
    const int anterior = CodigoEndereco;
    if (CodigoEndereco == 0) {
        CodigoEndereco = int(ProcurarIgual(*this));
        if (CodigoEndereco != 0 && !UsadoPorVarios(CodigoEndereco))
            return true; // as it is: a property may have given it a complement
    }
    TnNomes nomes;
    try {
        // Declared inside the try, so it has ended before the handler runs, and no transaction
        // stays open while the message waits for the person.
        TnTransacao transacao;
        // Without a code a row is added. With a shared one, whether it was this address's own or
        // has just been found, a row is added as well and the others keep theirs. A row with a
        // single user is updated in place.
        const bool novo = CodigoEndereco == 0 || UsadoPorVarios(CodigoEndereco);
        // CodigoMunic counts within the state, whereas ENDERECO refers to the code among all
        // municipalities.
        const Variant municipio = PegarValorCampo("MUNICIPIO", "CODIGOMUNICIPIO", "SIGLAESTADO = :ESTADO and CODIGOMUNIC = :MUNICIPIO",
                                                  {SiglaEstado, CodigoMunic});
        const int64_t bairro = nomes.PegarCodigo("BAIRRO", "CODIGOBAIRRO", "NOMEBAIRRO", NomeBairro, CdsBairroCache);
        const int64_t tipo =
            nomes.PegarCodigo("TIPOLOGRADORO", "CODIGOTIPOLOGRADORO", "DSTIPOLOGRADORO", tipoLogradouro, CdsTipoLogradouroCache);
        const int64_t logradouro = nomes.PegarCodigo("LOGRADORO", "CODIGOLOGRADORO", "NOMELOGRADORO", DescrLograd, CdsLogradouroCache);
        if (novo)
            CodigoEndereco = int(IncluirComProximoCodigo("ENDERECO", "CODIGOENDERECO", {}, {}, [&](int64_t codigo) {
                InsertRegistro("ENDERECO",
                               "CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO, CEP, COMPLEMENTO, OBS",
                               {codigo, municipio.AsInteger(), bairro, tipo, logradouro, Cep, "", Obs});
            }));
        else
            ExecutarSQLDireto("update ENDERECO set CODIGOMUNICIPIO = :MUNICIPIO, CODIGOBAIRRO = :BAIRRO, CODIGOTIPOLOGRADORO = :TIPO, "
                              "CODIGOLOGRADORO = :LOGRADOURO, CEP = :CEP, COMPLEMENTO = '', OBS = :OBS where CODIGOENDERECO = :ENDERECO",
                              {municipio.AsInteger(), bairro, tipo, logradouro, Cep, Obs, CodigoEndereco});
        transacao.Commit();
        return true;
    } catch (const std::exception &erro) {
        // The new names go out of the caches and the old code comes back before the message
        // appears, so the object again matches what the database holds.
        nomes.Desfazer();
        CodigoEndereco = anterior;
        nMessageDlg("Erro ao tentar inserir ou alterar o endereço!\r\n" + MensagemDe(erro), mtError, {"Ok"});
        return false;
    }
}

}
