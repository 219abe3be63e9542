using System.Numerics;
using Stagix;
using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards;

/// <summary>
/// A pit or a store on the screen. A stone that is to land here first reserves a spot of its own, so that stones
/// spread instead of piling up; it counts as lying here once it has arrived.
/// </summary>
public sealed partial class SlotAgent : Stagelet, IPointerDown, IPointerHover, IPointerShape
{
    private const int MaxPositionFindAttempts = 30;
    private const float CrowdedMinDistance = .1f;

    /// <summary>The counter catches up within a quarter of a second, however much there is to count.</summary>
    private const float ScoreChangeSpeed = 10, ScoreCatchUp = 8;

    private readonly List<(string Id, Vector2 RelativePosition)> _stoneReservations = [];
    private readonly List<string> _currentStones = [];
    private readonly List<(Stagenode Node, float Y)> _depths = [];
    private int _currentScoreDisplayed = -1;
    private bool _isPointedAt;
    private float _scoreDisplayValue = -1;

    public required int SlotIndex { get; init; }

    /// <summary>Half the size of the box in which the middles of stones may lie, in scene units.</summary>
    public required Vector2 Bounds { get; init; }

    /// <summary>How far stones stay apart as long as there is room.</summary>
    public float DefaultMinDistance { get; init; } = .5f;

    public required Label CounterText { get; init; }

    public Action<int>? OnSlotPressAction { get; set; }

    /// <summary>Told when the pointer comes and goes.</summary>
    public Action<int, bool>? OnSlotHoverAction { get; set; }

    internal StoneEntityAgentPool? StoneAgentPool { get; set; }

    /// <summary>The badge beside the pit, as the slot sees it. It answers like the pit itself.</summary>
    public Rect Badge { get; init; }

    public void OnPointerDown(Pointer pointer) => OnSlotPressAction?.Invoke(SlotIndex);

    public void OnPointerEnter(Pointer pointer)
    {
        ShowPointer(true);
        OnSlotHoverAction?.Invoke(SlotIndex, true);
    }

    public void OnPointerExit(Pointer pointer)
    {
        ShowPointer(false);
        OnSlotHoverAction?.Invoke(SlotIndex, false);
    }

    /// <summary>Only a pit with stones has anything to offer.</summary>
    private void ShowPointer(bool isThere)
    {
        _isPointedAt = isThere;
        HoverLight?.Active = isThere && _stoneReservations.Count > 0;
    }

    public bool Contains(Vector2 local) => Node.Rect.Contains(local) || Badge.Contains(local);

    /// <summary>Where the slot lies on the board, in scene units. The stones move in the same measure, so that the board may slide away under them.</summary>
    public Vector2 Place => Node.AnchoredPosition / Canvas.PixelsPerUnit;

    /// <summary>Answers the spot's place on the board.</summary>
    public Vector2 ReservePositionForStone(string? stoneId)
    {
        var spot = FindValidRelativePosition();
        _stoneReservations.Add((stoneId ?? "", spot));
        ShowPointer(_isPointedAt);
        return Place + spot;
    }

    public Vector2 GetStonePosition(string? stoneId)
    {
        var index = _stoneReservations.FindIndex(reservation => reservation.Id == stoneId);
        if (index >= 0) return Place + _stoneReservations[index].RelativePosition;
        Log.Warning($"Stone ID {stoneId} not found in slot {SlotIndex}. Returning center position.");
        return Place;
    }

    public void AssignStone(string? stoneId)
    {
        if (stoneId != null) _currentStones.Add(stoneId);
        SortStonesByDepth();
    }

    public void UnassignStone(string? stoneId)
    {
        Forget(stoneId);
        SortStonesByDepth();
    }

    public void UnassignStones(IEnumerable<string> stoneIds)
    {
        foreach (var stoneId in stoneIds) Forget(stoneId);
        SortStonesByDepth();
    }

    public void UnassignAllStones()
    {
        _stoneReservations.Clear();
        ShowPointer(_isPointedAt);
        _currentStones.Clear();
    }

    /// <summary>A new round counts from nothing, not back to it.</summary>
    public void ResetCounter()
    {
        _scoreDisplayValue = 0;
        _currentScoreDisplayed = 0;
        CounterText.SetNumber(0);
    }

    /// <summary>The stones that belong here, those on their way included.</summary>
    public List<string> GetAllStoneIds() => _stoneReservations.ConvertAll(static reservation => reservation.Id);

    /// <summary>Lets the counter run towards the stones that belong here.</summary>
    public void UpdateAgent(float seconds)
    {
        _bestMoveBlinking?.Update(seconds);
        if (_currentScoreDisplayed == _currentStones.Count) return;
        var way = _stoneReservations.Count - _scoreDisplayValue;
        var most = Math.Max(ScoreChangeSpeed, ScoreCatchUp * Math.Abs(way)) * seconds;
        _scoreDisplayValue += Math.Clamp(way, -most, most);
        var score = (int)MathF.Round(_scoreDisplayValue);
        if (score == _currentScoreDisplayed) return;
        _currentScoreDisplayed = score;
        CounterText.SetNumber(Math.Max(0, score));
    }

    /// <summary>The stones hop, one after the other: "play us".</summary>
    public void ShowYNWAStoneHop() => SetStoneActions(static share =>
        new StoneHopAction(CosmeticRandom(-.06f, .06f) + share * .4f, hopHeight: CosmeticRandom(.08f, .18f), hopDuration: .4f, scaleMultiplier: 1.1f));

    public void ShowYNWAStoneJiggle() => SetStoneActions(static share =>
        new StoneJiggleAction(CosmeticRandom(-.06f, .06f) + share * .3f, duration: 2, scaleMultiplier: 1.12f, jiggleIntensity: .15f));

    public void ResetYNWAStoneAnimations()
    {
        foreach (var (id, _) in _stoneReservations)
            if (StoneAgentPool?.GetAgent(id) is { HasAction: true } agent) agent.ClearAction();
    }

    private void SetStoneActions(Func<float, StoneEntityAction> make)
    {
        for (var i = 0; i < _stoneReservations.Count; i++)
            StoneAgentPool?.GetAgent(_stoneReservations[i].Id)?.SetAction(make(i / (float)_stoneReservations.Count));
    }

    private void Forget(string? stoneId)
    {
        var index = _stoneReservations.FindIndex(reservation => reservation.Id == stoneId);
        if (index >= 0) _stoneReservations.RemoveAt(index);
        if (stoneId != null) _currentStones.Remove(stoneId);
    }

    // A spot at the wished distance from all others, or else the loneliest one that was tried.
    private Vector2 FindValidRelativePosition()
    {
        var best = Vector2.Zero;
        var room = CrowdedMinDistance;
        for (var attempt = 0; attempt < MaxPositionFindAttempts; attempt++)
        {
            var spot = new Vector2(CosmeticRandom(-Bounds.X, Bounds.X), CosmeticRandom(-Bounds.Y, Bounds.Y));
            var nearest = float.PositiveInfinity;
            foreach (var (_, other) in _stoneReservations) nearest = Math.Min(nearest, Vector2.Distance(spot, other));
            if (nearest >= DefaultMinDistance) return spot;
            if (nearest >= room)
            {
                best = spot;
                room = nearest;
            }
        }
        return best;
    }

    // Stones lower on the screen are drawn over those above them.
    private void SortStonesByDepth()
    {
        if (StoneAgentPool == null) return;
        _depths.Clear();
        foreach (var id in _currentStones)
            if (StoneAgentPool.GetAgent(id) is { } agent) _depths.Add((agent.Node, agent.Position.Y));
        _depths.Sort(static (a, b) => b.Y.CompareTo(a.Y));
        for (var i = 0; i < _depths.Count; i++) _depths[i].Node.SiblingIndex = i;
    }
}
