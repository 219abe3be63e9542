using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>
/// Puts a winning streak at stake while the next level is played. A player who leaves during the level loses the streak. "Streak fusion" is the event that
/// rewards such streaks.
/// </summary>
public interface IStreakStake : IService
{
    /// <summary>Whether there is a streak that will grow or end with this level.</summary>
    bool IsAtStakeOn(int level);

    /// <summary>Puts the streak at stake when a level starts, if that level can end it. Closing the game then costs the player their streak.</summary>
    void PutAtStake(int level);

    /// <summary>Call this if the level couldn't begin.</summary>
    void ClearStake();
}
