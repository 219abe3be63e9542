using System.Numerics;
using Stagix;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Boards.Stones;

/// <summary>Shows one stone of the match and runs its actions, one at a time.</summary>
public sealed class StoneEntityAgent : Stagelet
{
    private StoneEntityAction? _currentAction;

    /// <summary>The stone that this agent shows, or null while it's in the pool.</summary>
    public SlotEntity? Entity { get; private set; }

    public string? EntityId => Entity?.Id;

    public StoneSkin? StoneSkin { get; private set; }

    /// <summary>Set by actions that remove the stone when they end.</summary>
    public bool FlagForRelease { get; set; }

    internal Action<RawStoneLandingData>? Landed { get; init; }

    /// <summary>The position on the board, in scene units.</summary>
    public Vector2 Position
    {
        get => Node.AnchoredPosition / Canvas.PixelsPerUnit;
        set => Node.AnchoredPosition = value * Canvas.PixelsPerUnit;
    }

    public Vector2 Scale { get => Node.Scale; set => Node.Scale = value; }

    /// <summary>In degrees.</summary>
    public float Rotation { get => Node.Rotation; set => Node.Rotation = value; }

    public bool HasAction => _currentAction != null;

    public bool IsActionComplete => _currentAction?.IsComplete(this) == true;

    internal Func<float>? TimeScale { get; init; }

    internal float DeltaTime => Stage.Clock.Delta * (TimeScale?.Invoke() ?? 1);

    public void Initialize(SlotEntity entity) => Entity = entity;

    /// <summary>Starts an action, after ending the current one and any follow-up actions.</summary>
    public void SetAction(StoneEntityAction action)
    {
        while (HasAction) ClearAction();
        _currentAction = action;
        action.StartAction(this);
    }

    /// <summary>Ends the current action. It's removed first, so that its <see cref="StoneEntityAction.EndAction"/> can set the next one.</summary>
    public void ClearAction()
    {
        var action = _currentAction;
        _currentAction = null;
        action?.EndAction(this);
    }

    public void UpdateAgent() => _currentAction?.Execute(this);

    public void FireLandingEvent(int slotIndex, bool isLastStone) =>
        Landed?.Invoke(new RawStoneLandingData(EntityId, slotIndex, Node.WorldPosition, isLastStone));

    /// <summary>Releases the stone and resets its appearance.</summary>
    public void Reset()
    {
        Rest();
        Entity = null;
    }

    /// <summary>Drops the current action without calling <see cref="StoneEntityAction.EndAction"/>, and resets the stone's appearance.</summary>
    public void Rest()
    {
        _currentAction = null;
        FlagForRelease = false;
        Rotation = 0;
        Scale = Vector2.One;
        StoneSkin?.Rest();
    }

    internal void SetSkin(StoneSkin skin)
    {
        StoneSkin?.Node.Destroy();
        StoneSkin = skin;
        Node.Add(new Stagenode("Skin") { skin });
    }
}
