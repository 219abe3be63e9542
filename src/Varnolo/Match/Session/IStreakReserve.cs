using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>Puts a winning streak at stake while the next level is played. A player who leaves during the level loses the streak.</summary>
public interface IStreakReserve : IService
{
    /// <summary>Whether there is a streak that will grow or end with this level.</summary>
    bool IsAtStakeOn(int level);

    void TryReserveStreakFusion(int level);
    void ResetReserveStreakFusion();
}
