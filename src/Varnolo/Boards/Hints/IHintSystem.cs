using Varnolo.Match.Engine;

namespace Varnolo.Boards.Hints;

/// <summary>One kind of hint that marks slots on the board.</summary>
internal interface IHintSystem
{
    bool IsActive { get; }

    /// <param name="playerId">The player whose turn begins.</param>
    void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters);
    void ResetHints();
    void Update(float deltaTime);
}
