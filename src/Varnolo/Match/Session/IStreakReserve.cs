using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>
/// Puts a winning streak at stake while the next level is played. A player who leaves during the level loses the streak. "Streak fusion" is the event that
/// rewards such streaks.
/// </summary>
public interface IStreakReserve : IService
{
    /// <summary>Whether there is a streak that will grow or end with this level.</summary>
    bool IsAtStakeOn(int level);

    /// <summary>Puts the streak at stake when a level starts, if that level can end it. Closing the game then costs the player their streak.</summary>
    void TryReserveStreakFusion(int level);

    /// <summary>Ends what <see cref="TryReserveStreakFusion"/> began, when the level is over.</summary>
    void ResetReserveStreakFusion();
}
