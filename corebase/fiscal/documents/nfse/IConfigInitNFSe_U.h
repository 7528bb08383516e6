#pragma once

namespace IConfigInitNFSe_U {

/// What prepares a module for service notes; the module derives its own interface from it.
struct IConfigInitNFSe {
    virtual ~IConfigInitNFSe() = default;
};

}
