using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>Puts a row of won levels at stake while the next one is played: who leaves in the middle of it has lost it.</summary>
public interface IStreakReserve : IService
{
    /// <summary>Whether there is one that grows or ends with this level.</summary>
    bool IsAtStakeOn(int level);

    void TryReserveStreakFusion(int level);
    void ResetReserveStreakFusion();
}
