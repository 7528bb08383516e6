#pragma once
#include "nFprLancamento.h"

/// Writers of a group of TnFprLancamento. None opens a database transaction; failures are raised.
namespace nFprGravarContabilizacao {

enum TnTipoGravacao {
    tgArquivo = 1,       ///< the text file that an accounting system imports
    tgContabilidade = 2, ///< LCTOCTB and LCTOGER, tied to the office by LCTOCTBFPR and LCTOGERFPR; sets ChaveLctoCtb and Transacao
    tgIntegracao = 3,    ///< FPRLCTOCTB and FPRLCTOGER, where entries wait; sets FprChaveLctoCtb
};

class TnFprGravarContabilizacao {
public:
    virtual ~TnFprGravarContabilizacao() = default;
    virtual void Gravar() = 0;
};

struct TnFprFactoryGravarContabilizacao {
    /// Any other kind is tgIntegracao. The group must outlive the writer. With "parear", tgContabilidade first joins
    /// single-sided entries into double ones.
    static std::unique_ptr<TnFprGravarContabilizacao> NovaGravacao(int tipo, nContabilizacao::TGrupoLancamento &grupo,
                                                                   const QString &arquivo = {}, bool parear = false);
};

}
