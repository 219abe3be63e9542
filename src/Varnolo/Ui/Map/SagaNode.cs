using Stagix;

namespace Varnolo.Ui.Map;

/// <summary>A level on the map.</summary>
internal sealed class SagaNode : Stagelet
{
    /// <summary>The last of the first levels, which are lessons and always count as complete.</summary>
    private const int LastLesson = 4;

    /// <summary>The level at which the map is unlocked. Earlier levels can't be started on the map.</summary>
    private const int FirstLevelWithMap = 7;

    private NodeReferences _references = null!;
    private INodeState? _state;

    public SagaNodeGraphics Graphics { get; } = new();

    public int CurrentLevel => _state?.CurrentLevel ?? 0;

    public void SetNode(int level, NodeReferences references)
    {
        _references = references;
        Enter(ChooseState(level));
    }

    /// <summary>Updates the level after the saved progress has changed.</summary>
    public void TryUpdateNode(int stars)
    {
        if (_state is null) return;
        // A completed level can only get more stars.
        if (_state is CompletedState) _state.UpdateDisplay(stars);
        else Enter(_state.TryUpdateNode(stars));
    }

    public void OnNodeTap() => _state?.OnTapNode();

    /// <summary>Returns the state of a level. It stays locked until the player has opened the chest of the boss before it.</summary>
    private INodeState ChooseState(int level)
    {
        var progress = _references.Progress;
        var isWon = level < progress.MaxPlayerProgress || level <= LastLesson;
        if (isWon) return new CompletedState(level, progress.GetRank(level), Graphics, _references);
        var isNext = level == progress.MaxPlayerProgress && level >= FirstLevelWithMap;
        var hasOpenedChests = progress.NextBossChest >= level;
        return isNext && hasOpenedChests ? new AvailableState(level, Graphics, _references) : new LockedState(level, Graphics, _references);
    }

    private void Enter(INodeState state)
    {
        _state = state;
        _references.StateChanged(state);
        state.UpdateDisplay();
    }
}

/// <summary>The chest of a boss on the map.</summary>
internal sealed class SagaChestNode : Stagelet
{
    private IChestNodeState? _state;

    public SagaChestNodeGraphics Graphics { get; } = new();

    public void SetNode(int chestLevel, NodeReferences references)
    {
        _state = ChestStates.Of(chestLevel, references);
        _state.UpdateDisplay(Graphics);
    }

    public void OnNodeTap() => _state?.OnTapNode();
}
