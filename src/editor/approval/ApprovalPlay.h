#pragma once

class ServerRequest;

// The staff's test of a level: a game that pays nothing, and ends with `ModalPostGameApproval`.
namespace ApprovalPlay {

void start(int levelId);
// With the level that an answer to `EditorFindNextApprovableLevel` names; says so when there is none.
void startFound(const ServerRequest &answer);
// Leaves the game, and opens the level in the editor.
void toEditor(int levelId);

} // namespace ApprovalPlay
