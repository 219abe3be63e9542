using Varnolo.Match.Engine;

namespace Varnolo.Boards.Hints;

/// <summary>Points at slots for one reason.</summary>
internal interface IHintSystem
{
    bool IsActive { get; }

    /// <param name="playerId">Whose turn begins on this board.</param>
    void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters);
    void ResetHints();
    void Update(float deltaTime);
}
