#pragma once

#include <string>
#include <vector>

namespace eng {

/// Keeps a folder for one copy of the program: two would overwrite each other's files. It is free as soon as
/// that copy has ended, however it ended.
class FolderClaim {
public:
    explicit FolderClaim(const std::string& folder); // made when it is missing
    FolderClaim(const FolderClaim&) = delete;
    ~FolderClaim();

    /// Whether the folder is ours, also if the copy that had it ends within these seconds.
    bool take(double patience = 0);
    /// Reaches the copy that has the folder; false when it doesn't listen.
    bool tell(const std::string& text) const;
    /// What other copies have told since the last call, up to 4096 bytes each.
    std::vector<std::string> heard() const;
    /// From now on nobody can reach this copy: it is closing, and a later one may take its place.
    void stopListening();

private:
    int m_folder, m_socket;
};

} // namespace eng
