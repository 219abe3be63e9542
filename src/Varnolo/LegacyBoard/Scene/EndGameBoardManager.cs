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
    private const float SlowSeconds = 1.5f, FastSeconds = .5f, SecondsToSee = .7f;

    private readonly GhostDistributor _ghosts = new();
    private BoardSkin? _skin;
    private Callback? _displayed;
    private bool _hasStopped;
    private float _speed = 1;

    /// <summary>Raised with true when the stones are being stopped, and with false when they continue.</summary>
    public event Action<bool>? OnFrozen;

    /// <summary>Raised when the stones have stopped, with the centre of those in the air.</summary>
    public event Action<Vector2>? OnStandstill;

    public Stagenode Ghosts => _ghosts.Node;

    /// <summary>How many stones each slot is about to gain.</summary>
    public int[] Gains { get; set; } = [];

    /// <summary>Returns a handle that settles when the player has had time to see the result.</summary>
    public Callback Freeze(BoardSkin skin)
    {
        _skin = skin;
        _speed = -1 / SlowSeconds;
        _hasStopped = false;
        OnFrozen?.Invoke(true);
        return _displayed = new();
    }

    public void GoOn()
    {
        _speed = 1 / FastSeconds;
        _ghosts.Revert();
        LetGo();
    }

    /// <summary>Returns to full speed at once.</summary>
    public void Reset()
    {
        _speed = 1;
        pool.TimeScale = 1;
        _ghosts.Clear();
        LetGo();
    }

    public void Update(float seconds)
    {
        pool.TimeScale = Math.Clamp(pool.TimeScale + _speed * seconds, 0, 1);
        if (_displayed == null || _hasStopped || pool.TimeScale > 0) return;
        _hasStopped = true;
        ShowFuture(_displayed, _skin!);
    }

    /// <summary>Shows pale stones that fly to where the stopped ones would land.</summary>
    private void ShowFuture(Callback displayed, BoardSkin skin)
    {
        int[] growing = [.. Enumerable.Range(0, Gains.Length).Where(slot => Gains[slot] > 0)];
        var ways = growing.Length == 0 ? [] : pool.ActiveAgents.Where(static agent => agent.HasAction)
            .Select((agent, i) => (agent.Position, skin.GetSlotPosition(growing[i % growing.Length])))
            .ToArray();
        if (ways.Length > 0) OnStandstill?.Invoke(ways.Aggregate(Vector2.Zero, static (sum, way) => sum + way.Position) / ways.Length);
        _ghosts.ReplicateGhost(ways).Then(() =>
        {
            // The player may have left in the meantime.
            if (displayed != _displayed) return;
            foreach (var store in growing.Where(static slot => !BoardRing.IsPit(slot))) skin.GetSlotAgent(store).ShowForecast($"+{Gains[store]}");
            Callback.After(SecondsToSee).WhenSettled(displayed.Settle);
        });
    }

    private void LetGo()
    {
        if (_displayed is not { } displayed) return;
        _displayed = null;
        if (_skin is { IsDestroyed: false } skin)
            foreach (var slot in skin.Slots) slot.HideForecast();
        OnFrozen?.Invoke(false);
        displayed.Settle();
    }
}
