using Varnolo.Core.Services;

namespace Varnolo.Players;

/// <summary>Provides the player's next level, and schedules saves.</summary>
public interface ISaveGame : IService
{
    /// <summary>The next level of the main saga, which is the highest one that the player can play.</summary>
    int NextLevel { get; }

    /// <summary>Schedules a save for the end of the next frame.</summary>
    void ScheduleSave();
}

/// <summary>Gives lives to the player.</summary>
public interface ILives : IService
{
    /// <summary>Adds lives, even beyond the usual maximum.</summary>
    void ForceAdd(int amount);

    /// <summary>Gives the player infinite lives for this long, in addition to any remaining time.</summary>
    void ActivateInfiniteFor(TimeSpan duration);
}
