using Varnolo.Core.Services;

namespace Varnolo.Players;

/// <summary>What the player's records ask of the saved game that they are part of.</summary>
public interface ISaveGame : IService
{
    /// <summary>The next level of the main saga, which is the highest one that may be played.</summary>
    int NextLevel { get; }

    /// <summary>Saves at the end of the frame.</summary>
    void ScheduleSave();
}

/// <summary>The lives that levels cost, as far as they are given away.</summary>
public interface ILives : IService
{
    /// <summary>Adds lives, also beyond the usual maximum.</summary>
    void ForceAdd(int amount);

    /// <summary>Lets levels cost nothing for that much longer.</summary>
    void ActivateInfiniteFor(TimeSpan duration);
}
