using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>Puts a row of won levels at stake while the next one is played: who leaves in the middle of it has lost it.</summary>
public interface IStreakReserve : IService
{
    /// <summary>From the start of a level that counts for it to the level's end.</summary>
    bool IsAtStake { get; }

    void TryReserveStreakFusion(int level);
    void ResetReserveStreakFusion();
}
