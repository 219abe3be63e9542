using Varnolo.Core.Services;

namespace Varnolo.Players;

/// <summary>What the player's records need from the save that they are part of.</summary>
public interface ISaveGame : IService
{
    /// <summary>The next level of the main saga, which is the highest one that may be played.</summary>
    int NextLevel { get; }

    /// <summary>Schedules a save for the end of the next frame.</summary>
    void ScheduleSave();
}

/// <summary>Gives lives to the player.</summary>
public interface ILives : IService
{
    /// <summary>Adds lives, even beyond the usual maximum.</summary>
    void ForceAdd(int amount);

    /// <summary>Gives the player infinite lives for this time, in addition to any that is left.</summary>
    void ActivateInfiniteFor(TimeSpan duration);
}
