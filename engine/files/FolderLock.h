#pragma once

#include <string>

namespace engine {

/// While it exists, other programs that lock the same folder wait. A program that is killed lets go of it. On
/// a folder that can't be locked it does nothing.
class FolderLock {
public:
	explicit FolderLock(const std::string& folder);
	~FolderLock();
	FolderLock(const FolderLock&) = delete;
	FolderLock& operator=(const FolderLock&) = delete;

private:
	int folder_;
};

} // namespace engine
