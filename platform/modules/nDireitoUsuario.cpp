/*
 * Reads, merges and stores the rights that groups give. Each group has one text for each module,
 * and the same parser serves the reading of a group and that of a user. The user's rights are
 * merged over groups and active modules and kept in memory under the user's number; Pode reads
 * them again when that number differs from the current user's, which Atualizar brings about by
 * setting -1.
 */
#include "nDireitoUsuario.h"
#include "nAoGravarTabela.h"
#include "nDMConexao.h"
#include "nDireitosDoUsuario.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace {

// One line for each object: its number, "=" and its right.
TnDMDireitoUsuario::TnDireitos Separar(const QByteArray &texto)
{
    // "12=24" gives object 12 the rights 8 + 16, to include and alter. Blank lines and lines
    // without a number before "=" are skipped, and a repeated object keeps its last line.
    TnDMDireitoUsuario::TnDireitos direitos;
    for (const QByteArray &linha : texto.split('\n'))
        if (const qsizetype igual = linha.indexOf('='); igual > 0)
            direitos[linha.left(igual).toLongLong()] = linha.mid(igual + 1).toInt();
    return direitos;
}

}

bool TnDMDireitoUsuario::Administrador() const { return nDMConexao.CodigoUsuario == 0; }

void TnDMDireitoUsuario::Carregar()
{
    // A user without a write-off date, which SQL compares as unknown, or with a future one stays
    // active. For others the map stays empty, and Pode refuses.
    const int atual = nDMConexao.CodigoUsuario;
    direitos.clear();
    // Who is written off can't log in any more, and does nothing more in a program that is still open.
    if (!PegarTemRegistro("USUARIO", "CODIGOUSUARIO = :USUARIO and DATABAIXAUSUARIO <= " + PegarCampoDataHoraSistema(), {atual}))
        for (const TnPerModulo modulo : ModulosAtivos())
            for (const auto &[objeto, direito] : DireitosDoUsuario(atual, modulo))
                direitos[objeto] |= direito;
    usuario = atual; // after a lost connection they are read again
}

TnDMDireitoUsuario::TnDireitos DireitosDoUsuario(int64_t usuario, int modulo)
{
    const auto grupos =
        ExecutarSQL("select D.DIREITO from GRUPOUSUARIODIREITO D join USUARIOGRUPOUSU G on G.CODIGOGRUPOUSUARIO = D.CODIGOGRUPOUSUARIO "
                    "where G.CODIGOUSUARIO = :USUARIO and D.CODIGOMODULO = :MODULO",
                    {usuario, modulo});
    TnDMDireitoUsuario::TnDireitos direitos;
    // Bits add up, so a permission outweighs a refusal: 2 from one group and 8 from another make
    // 10, which passes ndIncluir.
    for (; !grupos->Eof(); grupos->Next())
        for (const auto &[objeto, direito] : Separar((*grupos)["DIREITO"].AsBytes()))
            if (direito != ndNaoInformado)
                direitos[objeto] |= direito;
    return direitos;
}

bool TnDMDireitoUsuario::Pode(int64_t objeto, TnDireito direito)
{
    if (Administrador())
        return true;
    if (usuario != nDMConexao.CodigoUsuario)
        Carregar();
    // With 16 stored, ndLer is tested as 4 + 56 = 60 and passes, while ndIncluir fails. A mask of
    // several bits passes when one of them is set.
    const auto informado = direitos.find(objeto);
    if (informado == direitos.end())
        return false;
    // Whoever may write may also read.
    return informado->second & (direito == ndLer ? ndLer | ndTotal : direito);
}

TnDMDireitoUsuario::TnDireitos TnDMDireitoUsuario::Ler(int grupo, TnPerModulo modulo) { return LerDireitosDoGrupo(grupo, modulo); }

void TnDMDireitoUsuario::Gravar(int grupo, TnPerModulo modulo, const TnDireitos &direitos)
{
    GravarDireitosDoGrupo(grupo, modulo, direitos);
}

TnDMDireitoUsuario::TnDireitos LerDireitosDoGrupo(int64_t grupo, int modulo)
{
    return Separar(
        PegarValorCampo("GRUPOUSUARIODIREITO", "DIREITO", "CODIGOGRUPOUSUARIO = :GRUPO and CODIGOMODULO = :MODULO", {grupo, modulo})
            .AsBytes());
}

void GravarDireitosDoGrupo(int64_t grupo, int modulo, const TnDMDireitoUsuario::TnDireitos &direitos)
{
    // The text replaces the stored one whole, so an object missing from the map loses its right.
    QByteArray texto;
    for (const auto &[objeto, direito] : direitos)
        texto += QByteArray::number(qlonglong(objeto)) + '=' + QByteArray::number(direito) + '\n';
    ExecutarSQLDireto(
        "update or insert into GRUPOUSUARIODIREITO (CODIGOGRUPOUSUARIO, CODIGOMODULO, DIREITO) values (:GRUPO, :MODULO, :DIREITO)",
        {grupo, modulo, texto});
}

TnDMDireitoUsuario &DireitoUsuario()
{
    static TnDMDireitoUsuario direitos;
    // Built after the object that its handler resets, and therefore destroyed before it.
    static const TnAoGravarTabela aoGravar{{"GRUPOUSUARIO", "USUARIOGRUPOUSU"}, [] { direitos.Atualizar(); }};
    return direitos;
}
