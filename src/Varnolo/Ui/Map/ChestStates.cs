/*
 * Turns the saved progress of a boss's chest into a state object that sets the chest's look and
 * its reaction to a tap. ChestStates.Of reads the progress once and picks the state. A state
 * doesn't follow later changes, so Of has to be called again when the progress changes.
 */
using Varnolo.Players.SaveGame;

namespace Varnolo.Ui.Map;

/// <summary>How a boss's chest looks on the map, and what a tap on it does.</summary>
internal interface IChestNodeState
{
    void OnTapNode();
    void UpdateDisplay(SagaChestNodeGraphics graphics);
}

/// <summary>The boss is beaten and the chest can be opened.</summary>
internal sealed class ChestAvailableState(int chestLevel, NodeReferences references) : IChestNodeState
{
    public void OnTapNode() => references.OpenChest(chestLevel);

    public void UpdateDisplay(SagaChestNodeGraphics graphics) => graphics.SetUnlocked();
}

internal sealed class ChestCompletedState : IChestNodeState
{
    public void OnTapNode() { }

    public void UpdateDisplay(SagaChestNodeGraphics graphics) => graphics.SetCompleted();
}

internal sealed class ChestLockedState(int chestLevel, NodeReferences references) : IChestNodeState
{
    /// <summary>
    /// Remembered by UpdateDisplay for the tap. Until that has run, a tap only shows the
    /// explanation and skips the animation.
    /// </summary>
    private SagaChestNodeGraphics? _graphics;

    public void OnTapNode()
    {
        _graphics?.ShowLockedAnim();
        references.Explain(Phrases.MapWinFirst(chestLevel));
    }

    public void UpdateDisplay(SagaChestNodeGraphics graphics)
    {
        _graphics = graphics;
        graphics.SetLocked();
    }
}

internal static class ChestStates
{
    /// <summary>
    /// Any state other than Available or Completed is treated as locked.
    /// </summary>
    public static IChestNodeState Of(int chestLevel, NodeReferences references) => references.Progress.GetChestState(chestLevel) switch
    {
        ChestNodeState.Available => new ChestAvailableState(chestLevel, references),
        ChestNodeState.Completed => new ChestCompletedState(),
        _ => new ChestLockedState(chestLevel, references),
    };
}
