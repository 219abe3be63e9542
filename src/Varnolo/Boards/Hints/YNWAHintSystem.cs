using Varnolo.Match.Ai;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Hints;

/// <summary>
/// Helps slow players: after a delay, the stones in the best pit hop a few times, with pauses in between. The number of hops per match is limited. The levels'
/// data calls this hint "YNWA".
/// </summary>
internal sealed class YNWAHintSystem(
        Func<int, SlotAgent> getSlotAgent, YNWAHintModifier ynwaHintModifier, IVarnoloCoreService coreService, Func<bool> areStonesMoving)
    : IHintSystem
{
    private const float AnimationDuration = 2, PauseDuration = 3;

    private enum Phase { Idle, Countdown, Searching, Cycle, Pause }

    private Phase _phase;
    private float _timeLeft;
    private int _bestMoveSlot = -1;
    private int _hintsShownCount;

    // Incremented when a hint is withdrawn, so that the result of a search that's still running is ignored.
    private int _searchId;

    public bool IsActive => true;

    /// <summary>How many times the stones can hop in a match.</summary>
    private int MaxCycles => ynwaHintModifier.HintConfig.Frequency;

    public void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters)
    {
        if (_phase != Phase.Idle || _hintsShownCount >= MaxCycles || playerId != matchParameters.PlayerId) return;
        _phase = Phase.Countdown;
        _timeLeft = ynwaHintModifier.HintConfig.Delay;
        Log.Info($"[YNWAHintSystem] Starting hint countdown: {_timeLeft}s delay, {_hintsShownCount}/{MaxCycles} hints shown");
    }

    public void ResetHints()
    {
        if (_phase == Phase.Cycle) StopAnimations();
        _phase = Phase.Idle;
        _bestMoveSlot = -1;
        _searchId++;
    }

    public void Update(float deltaTime)
    {
        if (_phase is Phase.Idle or Phase.Searching) return;
        _timeLeft -= deltaTime;
        if (_timeLeft > 0) return;
        switch (_phase)
        {
            case Phase.Countdown: SearchBestMove(); break;
            case Phase.Cycle: EndCycle(); break;
            case Phase.Pause: BeginCycle(); break;
        }
    }

    /// <summary>Searches for the best pit, and then lets its stones hop.</summary>
    private async void SearchBestMove()
    {
        _phase = Phase.Searching;
        var searchId = _searchId;
        var slot = -1;
        try
        {
            slot = await YNWAHintOperations.GetBestMoveForYNWAHintAsync(coreService.LastGameMatchData, coreService.GetRules());
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[YNWAHintSystem] Error showing hint");
        }
        if (searchId != _searchId) return;
        if (slot < 0 || areStonesMoving())
        {
            Log.Info("[YNWAHintSystem] No valid move found for hint");
            ResetHints();
            return;
        }
        _bestMoveSlot = slot;
        // The first cycle needs no pause before it.
        _phase = Phase.Pause;
        _timeLeft = 0;
        Log.Info($"[YNWAHintSystem] YNWA hint system activated for slot {slot}. Will show {MaxCycles} animation cycles.");
    }

    private void BeginCycle()
    {
        _hintsShownCount++;
        _phase = Phase.Cycle;
        _timeLeft = AnimationDuration;
        var slot = getSlotAgent(_bestMoveSlot);
        slot.StartBlinking();
        slot.StartHopping();
        Log.Info($"[YNWAHintSystem] Showing YNWA hint cycle {_hintsShownCount}/{MaxCycles} for slot {_bestMoveSlot}");
    }

    private void EndCycle()
    {
        if (_hintsShownCount >= MaxCycles)
        {
            Log.Info($"[YNWAHintSystem] All {_hintsShownCount} animation cycles completed, stopping hints");
            ResetHints();
            return;
        }
        StopAnimations();
        _phase = Phase.Pause;
        _timeLeft = PauseDuration;
    }

    private void StopAnimations()
    {
        var slot = getSlotAgent(_bestMoveSlot);
        slot.StopStones();
        slot.StopBlinking();
    }
}
