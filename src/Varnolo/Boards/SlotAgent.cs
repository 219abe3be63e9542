using System.Numerics;
using Stagix;
using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Ui.Parts;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards;

/// <summary>A pit or store on the screen. Each stone reserves a spot before it lands, so that stones spread out instead of piling up.</summary>
public sealed partial class SlotAgent : Stagelet, IPointerDown, IPointerHover, IPointerShape
{
    private const int MaxPositionFindAttempts = 30;
    private const float CrowdedMinDistance = .1f;

    /// <summary>The spots of all stones that belong to the slot, including those still on their way.</summary>
    private readonly List<(string Id, Vector2 RelativePosition)> _stoneReservations = [];
    private readonly List<string> _landedStones = [];
    private readonly List<(Stagenode Node, float Y)> _depths = [];
    private bool _isHovered;

    public required int SlotIndex { get; init; }

    /// <summary>Half the size of the box that contains the centres of the stones while the board is upright, in scene units.</summary>
    public required Vector2 Bounds { get; init; }

    /// <summary>The minimum distance between stones while there is enough room, in scene units.</summary>
    public float DefaultMinDistance { get; init; } = .5f;

    public required Label CounterText { get; init; }

    private StoneCounter Counter => field ??= new(CounterText);

    public Action<int>? OnSlotPressAction { get; set; }

    /// <summary>Called when the pointer enters or leaves the slot.</summary>
    public Action<int, bool>? OnSlotHoverAction { get; set; }

    internal StoneEntityAgentPool? StoneAgentPool { get; set; }

    /// <summary>The badge beside the pit. It can be tapped like the pit itself.</summary>
    public Stagenode? Badge { get; init; }

    public void OnPointerDown(Pointer pointer) => OnSlotPressAction?.Invoke(SlotIndex);

    public void OnPointerEnter(Pointer pointer)
    {
        UpdateHoverLight(true);
        OnSlotHoverAction?.Invoke(SlotIndex, true);
    }

    public void OnPointerExit(Pointer pointer)
    {
        UpdateHoverLight(false);
        OnSlotHoverAction?.Invoke(SlotIndex, false);
    }

    /// <summary>Lights up the slot under the pointer, but only if it has stones.</summary>
    private void UpdateHoverLight(bool isHovered)
    {
        _isHovered = isHovered;
        HoverLight?.Active = isHovered && _stoneReservations.Count > 0;
    }

    public bool Contains(Vector2 local) => Node.Rect.Contains(local) || Badge?.Rect.Contains(local - Badge.Position) == true;

    /// <summary>
    /// The slot's position on the board, in scene units. Stones use the same coordinates, so the board can slide away
    /// without disturbing them.
    /// </summary>
    public Vector2 Position => Node.AnchoredPosition / Canvas.PixelsPerUnit;

    /// <summary>Reserves a spot in the slot and returns its position on the board.</summary>
    public Vector2 ReservePositionForStone(string? stoneId)
    {
        var spot = FindValidRelativePosition();
        _stoneReservations.Add((stoneId ?? "", spot));
        UpdateHoverLight(_isHovered);
        return Position + spot;
    }

    public Vector2 GetStonePosition(string? stoneId)
    {
        var index = _stoneReservations.FindIndex(reservation => reservation.Id == stoneId);
        if (index >= 0) return Position + _stoneReservations[index].RelativePosition;
        Log.Warning($"Stone ID {stoneId} not found in slot {SlotIndex}. Returning center position.");
        return Position;
    }

    /// <summary>Counts a stone as landed. Its spot was reserved before.</summary>
    public void AssignStone(string? stoneId)
    {
        if (stoneId != null) _landedStones.Add(stoneId);
        SortStonesByDepth();
    }

    public void UnassignStone(string? stoneId)
    {
        RemoveStone(stoneId);
        SortStonesByDepth();
    }

    public void UnassignStones(IEnumerable<string> stoneIds)
    {
        foreach (var stoneId in stoneIds) RemoveStone(stoneId);
        SortStonesByDepth();
    }

    public void UnassignAllStones()
    {
        _stoneReservations.Clear();
        UpdateHoverLight(_isHovered);
        _landedStones.Clear();
    }

    /// <summary>Resets the counter immediately, so that a new round doesn't start by counting down.</summary>
    public void ResetCounter() => Counter.Reset();

    /// <summary>The number of stones that belong to the slot, including those still on their way.</summary>
    public int StoneCount => _stoneReservations.Count;

    /// <summary>The ids of all stones that belong to the slot, including those still on their way.</summary>
    public List<string> GetAllStoneIds() => _stoneReservations.ConvertAll(static reservation => reservation.Id);

    public void UpdateAgent(float seconds)
    {
        _bestMoveBlinking?.Update(seconds);
        Counter.Update(landedCount: _landedStones.Count, finalCount: _stoneReservations.Count, seconds);
    }

    /// <summary>Makes the stones hop in turn, as a hint to play this pit.</summary>
    public void StartHopping() => SetStoneActions(static indexFraction => new StoneHopAction(
        staggerOffset: CosmeticRandom(-.06f, .06f) + indexFraction * .4f,
        hopHeight: CosmeticRandom(.08f, .18f),
        hopDuration: .4f,
        scaleMultiplier: 1.1f));

    /// <summary>Ends the current action of every stone in the slot, which is normally the hop of a hint.</summary>
    public void StopStones()
    {
        foreach (var (id, _) in _stoneReservations)
            if (StoneAgentPool?.GetAgent(id) is { HasAction: true } agent) agent.ClearAction();
    }

    /// <param name="createAction">Creates the action for one stone. Its argument rises from 0 for the slot's first stone to almost 1 for the last.</param>
    internal void SetStoneActions(Func<float, StoneEntityAction> createAction)
    {
        for (var i = 0; i < _stoneReservations.Count; i++)
        {
            var indexFraction = i / (float)_stoneReservations.Count;
            StoneAgentPool?.GetAgent(_stoneReservations[i].Id)?.SetAction(createAction(indexFraction));
        }
    }

    private void RemoveStone(string? stoneId)
    {
        var index = _stoneReservations.FindIndex(reservation => reservation.Id == stoneId);
        if (index >= 0) _stoneReservations.RemoveAt(index);
        UpdateHoverLight(_isHovered);
        if (stoneId != null) _landedStones.Remove(stoneId);
    }

    // Returns the first spot with enough distance to all others or, if there is none, the one with the most room.
    private Vector2 FindValidRelativePosition()
    {
        var pose = BoardPose.Current;
        var best = Vector2.Zero;
        var bestDistance = CrowdedMinDistance;
        for (var attempt = 0; attempt < MaxPositionFindAttempts; attempt++)
        {
            var spot = pose.Turn(new(CosmeticRandom(-Bounds.X, Bounds.X), CosmeticRandom(-Bounds.Y, Bounds.Y)));
            var nearestDistance = float.PositiveInfinity;
            foreach (var (_, other) in _stoneReservations) nearestDistance = Math.Min(nearestDistance, Vector2.Distance(spot, other));
            if (nearestDistance >= DefaultMinDistance) return spot;
            if (nearestDistance >= bestDistance)
            {
                best = spot;
                bestDistance = nearestDistance;
            }
        }
        return best;
    }

    // Stones lower on the screen are drawn over those above them.
    private void SortStonesByDepth()
    {
        if (StoneAgentPool == null) return;
        _depths.Clear();
        foreach (var id in _landedStones)
            if (StoneAgentPool.GetAgent(id) is { } agent) _depths.Add((agent.Node, agent.Position.Y));
        _depths.Sort(static (a, b) => b.Y.CompareTo(a.Y));
        for (var i = 0; i < _depths.Count; i++) _depths[i].Node.SiblingIndex = i;
    }
}
