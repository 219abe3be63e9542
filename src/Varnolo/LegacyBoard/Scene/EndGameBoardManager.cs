using System.Numerics;
using Stagix;
using Varnolo.Boards;
using Varnolo.Boards.Stones;
using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Slows the stones down to a standstill when the player is about to lose, and then shows what would happen next.</summary>
internal sealed class EndGameBoardManager(StoneEntityAgentPool pool)
{
    private const float SlowDownSeconds = 1.5f, SpeedUpSeconds = .5f, PreviewSeconds = .7f;

    private readonly GhostDistributor _ghosts = new();
    private BoardSkin? _skin;
    /// <summary>The freeze that is under way, or null. Settled when the player may be asked whether to go on.</summary>
    private Callback? _currentFreeze;
    private bool _hasStopped;
    private float _timeScaleRate = 1;

    /// <summary>Raised with true when the stones are being stopped, and with false when they continue.</summary>
    public event Action<bool>? OnFrozen;

    /// <summary>Raised when the stones have stopped, with the centre of those in the air.</summary>
    public event Action<Vector2>? OnStandstill;

    public Stagenode Ghosts => _ghosts.Node;

    /// <summary>How many stones each slot is about to gain.</summary>
    public int[] Gains { get; set; } = [];

    /// <summary>Starts slowing the stones down. The returned callback settles once the player has had time to see where they would land.</summary>
    public Callback Freeze(BoardSkin skin)
    {
        _skin = skin;
        _timeScaleRate = -1 / SlowDownSeconds;
        _hasStopped = false;
        OnFrozen?.Invoke(true);
        _currentFreeze = new Callback();
        return _currentFreeze;
    }

    public void Unfreeze()
    {
        _timeScaleRate = 1 / SpeedUpSeconds;
        _ghosts.Revert();
        EndFreeze();
    }

    /// <summary>Returns to full speed immediately.</summary>
    public void Reset()
    {
        _timeScaleRate = 1;
        pool.TimeScale = 1;
        _ghosts.Clear();
        EndFreeze();
    }

    public void Update(float seconds)
    {
        pool.TimeScale = Math.Clamp(pool.TimeScale + _timeScaleRate * seconds, 0, 1);
        if (_currentFreeze == null || _hasStopped || pool.TimeScale > 0) return;
        _hasStopped = true;
        ShowFuture(_currentFreeze, _skin!);
    }

    /// <summary>Shows pale stones that fly to where the stopped ones would land.</summary>
    private void ShowFuture(Callback freeze, BoardSkin skin)
    {
        int[] gainingSlots = [.. Enumerable.Range(0, Gains.Length).Where(slot => Gains[slot] > 0)];
        var flights = FindFlights(skin, gainingSlots);
        if (flights.Length > 0)
        {
            var positionSum = flights.Aggregate(Vector2.Zero, static (sum, flight) => sum + flight.From);
            OnStandstill?.Invoke(positionSum / flights.Length);
        }
        _ghosts.ReplicateGhost(flights).Then(() =>
        {
            // The player may have left in the meantime, which ends the freeze.
            if (freeze != _currentFreeze) return;
            foreach (var slot in gainingSlots)
                if (!BoardRing.IsPit(slot)) skin.GetSlotAgent(slot).ShowForecast($"+{Gains[slot]}");
            Callback.After(PreviewSeconds).WhenSettled(freeze.Settle);
        });
    }

    /// <summary>Returns the position of each moving stone and that of the slot where it would land. The stones are spread evenly over these slots.</summary>
    private (Vector2 From, Vector2 To)[] FindFlights(BoardSkin skin, int[] slots)
    {
        if (slots.Length == 0) return [];
        var movingStones = pool.ActiveAgents.Where(static agent => agent.HasAction);
        return [.. movingStones.Select((stone, i) => (stone.Position, skin.GetSlotPosition(slots[i % slots.Length])))];
    }

    private void EndFreeze()
    {
        if (_currentFreeze is not { } freeze) return;
        _currentFreeze = null;
        if (_skin is { IsDestroyed: false } skin)
            foreach (var slot in skin.Slots) slot.HideForecast();
        OnFrozen?.Invoke(false);
        freeze.Settle();
    }
}
