/*
 * Finds pits worth marking by testing a sow move for each of the local player's pits, without
 * playing it. The base class does the loop and the check of the rules; subclasses decide through
 * IsActive, HasEffect and Mark when to show hints, which pits qualify and how they look.
 * BoardHints shows capture and extra-move hints at the beginning of a turn, but sowable pits only
 * after a tap that had no effect.
 */
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Hints;

/// <summary>Marks the local player's pits where sowing has a certain effect.</summary>
internal abstract class SowHintSystem(Func<int, SlotAgent> getSlotAgent) : IHintSystem
{
    public abstract bool IsActive { get; }

    public void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters)
    {
        // On the opponent's turn nothing is marked, because playerId is then not the local
        // player's.
        if (!IsActive || playerId != matchParameters.PlayerId) return;
        var slots = SideSlots.Of(BoardStateOperations.GetBoardSideForPlayer(playerId, matchParameters));
        for (var pit = slots.FirstPit; pit < slots.Store; pit++)
        {
            var sow = new SowMoveData { PlayerId = playerId, SlotIndex = pit };
            // CanPlay comes first, so HasEffect only has to judge moves that the rules allow.
            // That's why it can simply return true for sowable pits.
            if (Sow.CanPlay(boardState, matchParameters, sow) && HasEffect(boardState, sow, matchParameters)) Mark(getSlotAgent(pit));
        }
    }

    // Nothing to reset: the board removes these marks on every move.
    public void ResetHints() { }

    /// <summary>
    /// Empty because these marks need no timing: ShowHints sets them all at once.
    /// </summary>
    public void Update(float deltaTime) { }

    protected abstract bool HasEffect(BoardStateData boardState, SowMoveData sow, MatchParameters matchParameters);

    protected abstract void Mark(SlotAgent slot);
}

/// <summary>Lights up every pit that can be sown.</summary>
internal sealed class SowablePitHintSystem(Func<int, SlotAgent> getSlotAgent) : SowHintSystem(getSlotAgent)
{
    public override bool IsActive => true;

    protected override bool HasEffect(BoardStateData boardState, SowMoveData sow, MatchParameters matchParameters) => true;

    protected override void Mark(SlotAgent slot) => slot.PlayInvitation();
}

internal sealed class CaptureHintSystem(Func<int, SlotAgent> getSlotAgent, CaptureModifier captureModifier) : SowHintSystem(getSlotAgent)
{
    /// <summary>
    /// Read at each ShowHints, so the modifier can exist in a match without showing hints.
    /// </summary>
    public override bool IsActive => captureModifier.EnableHints;

    protected override bool HasEffect(BoardStateData boardState, SowMoveData sow, MatchParameters matchParameters) =>
        CaptureOperations.WillSowMoveResultInCapture(boardState, sow, sow.PlayerId, matchParameters);

    protected override void Mark(SlotAgent slot) => slot.ShowCaptureHint();
}

internal sealed class ExtraMoveHintSystem(Func<int, SlotAgent> getSlotAgent, ExtraMoveModifier extraMoveModifier) : SowHintSystem(getSlotAgent)
{
    public override bool IsActive => extraMoveModifier.EnableHints;

    protected override bool HasEffect(BoardStateData boardState, SowMoveData sow, MatchParameters matchParameters) =>
        ExtraMoveOperations.WillSowMoveResultInExtraMove(boardState, sow, sow.PlayerId, matchParameters);

    protected override void Mark(SlotAgent slot) => slot.ShowExtraMoveHint();
}
