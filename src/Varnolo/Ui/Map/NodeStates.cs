using Stagix;
using Varnolo.Players.SaveGame;

namespace Varnolo.Ui.Map;

/// <summary>The data and actions that the nodes of the map need from the rest of the game.</summary>
/// <param name="getProgress">Returns the progress. Not called before the map is shown, because the save is loaded after the screens are built.</param>
internal sealed class NodeReferences(Func<INodeSaveDataProvider> getProgress)
{
    public INodeSaveDataProvider Progress => getProgress();

    /// <summary>Starts a level.</summary>
    public Action<int> OpenLevel { get; init; } = static _ => { };

    /// <summary>Opens the chest of a boss's level.</summary>
    public Action<int> OpenChest { get; init; } = static _ => { };

    /// <summary>Opens the full star chest, starting from its place on the map.</summary>
    public Action<Stagenode> OpenStarChest { get; init; } = static _ => { };

    /// <summary>Opens the portal at the end of the map.</summary>
    public Action OpenPortal { get; init; } = static () => { };

    /// <summary>Tells the player why something is still locked.</summary>
    public Action<CombinedText> Explain { get; init; } = static _ => { };

    /// <summary>Called with the new state whenever the state of a level changes.</summary>
    public Action<INodeState> StateChanged { get; init; } = static _ => { };
}

/// <summary>How a level looks on the map, and what a tap on it does. States are immutable: changes create a new one.</summary>
internal interface INodeState
{
    int CurrentLevel { get; }
    void OnTapNode();
    void UpdateDisplay();

    /// <summary>Shows the player's new number of stars. Only completed levels have any.</summary>
    void UpdateDisplay(int stars) { }

    /// <summary>Returns the state after the saved progress has changed, which may still be this one.</summary>
    /// <param name="stars">The number of stars that the player has won in the level.</param>
    INodeState TryUpdateNode(int stars);

    INodeState UnlockNode();
}

internal sealed class CompletedState(int level, int stars, SagaNodeGraphics graphics, NodeReferences references) : INodeState
{
    public int CurrentLevel => level;

    public void OnTapNode() => references.OpenLevel(level);

    public void UpdateDisplay() => UpdateDisplay(stars);

    public void UpdateDisplay(int newStars) => graphics.SetCompleted(level, Math.Max(stars, newStars));

    public INodeState TryUpdateNode(int newStars) => newStars > stars ? new CompletedState(level, newStars, graphics, references) : this;

    public INodeState UnlockNode() => this;
}

internal sealed class AvailableState(int level, SagaNodeGraphics graphics, NodeReferences references) : INodeState
{
    public int CurrentLevel => level;

    public void OnTapNode() => references.OpenLevel(level);

    public void UpdateDisplay() => graphics.SetUnlocked(level);

    // The stars are already saved when a match ends. The map animates them afterwards.
    public INodeState TryUpdateNode(int stars) => stars < 1 ? this : new CompletedState(level, stars, graphics, references);

    public INodeState UnlockNode() => this;
}

internal sealed class LockedState(int level, SagaNodeGraphics graphics, NodeReferences references) : INodeState
{
    public int CurrentLevel => level;

    public void OnTapNode()
    {
        graphics.ShowLockedAnim();
        // If the player has already reached this level, they only need to open the chest before it.
        references.Explain(level == references.Progress.MaxPlayerProgress ? Phrases.MapOpenFirst : Phrases.MapWinFirst(level - 1));
    }

    public void UpdateDisplay() => graphics.SetLocked(level);

    public INodeState TryUpdateNode(int stars)
    {
        var isNext = level == references.Progress.MaxPlayerProgress;
        var hasOpenedChests = references.Progress.NextBossChest >= level;
        // The player's next level can't have any stars yet.
        if (isNext && hasOpenedChests) return UnlockNode();
        var hasStars = stars >= 1;
        return hasStars ? ShowImpossibleStars(stars) : this;
    }

    /// <summary>Shows stars that are saved although the player can't have won any in a locked level.</summary>
    private CompletedState ShowImpossibleStars(int stars)
    {
        Log.Warning("This use case should not be happening");
        return new CompletedState(level, stars, graphics, references);
    }

    public INodeState UnlockNode() => new AvailableState(level, graphics, references);
}
