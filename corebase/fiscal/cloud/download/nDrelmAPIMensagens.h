#pragma once
#include "nControleMensagem.h"

namespace nDrelmAPI {

/// While it exists, ControleMensagem() fills another list. Afterwards the run has its own again, with all keys, whatever the
/// process that ran meanwhile has attached or cleared.
class TnDesvioMensagens {
public:
    explicit TnDesvioMensagens(TnListaMensagem &outra);
    ~TnDesvioMensagens();
    TnDesvioMensagens(const TnDesvioMensagens &) = delete;

private:
    TnListaMensagem *lista;
    nControleMensagem::TnControleMensagem::TnNodes chaves;
};

/// The run's message with this key, made at its first use. Nothing while no list is attached.
TnTreeNode *GarantirNode(TnTipoMensagem tipo, const QString &texto, const QString &chavePai, const QString &chave);
/// Copies the messages of a process, with their links, below one of the run.
void CopiarMensagens(const TnListaMensagem &origem, TnTreeNode *pai);
/// Warns that something wasn't done, since this installation doesn't have the class that does it; files stay in their folder.
void AvisarFalta(const QString &naoFeito, const QString &classe, const QString &pasta = {});

}
