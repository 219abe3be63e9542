using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Search;

namespace Levels.Simulation;

/// <summary>What an opponent does when it could get an extra move or capture. Players recognise opponents by this.</summary>
/// <param name="OfferedExtraMoves">How often an extra move was possible.</param>
/// <param name="OfferedBoth">How often there was a choice between an extra move and a capture.</param>
/// <param name="CapturesOfBoth">How often the opponent chose the capture when it had that choice.</param>
public readonly record struct MoveHabits(int OfferedExtraMoves, int ExtraMoves, int OfferedCaptures, int Captures, int OfferedBoth, int CapturesOfBoth)
{
    public static MoveHabits operator +(MoveHabits one, MoveHabits other) => new(
        one.OfferedExtraMoves + other.OfferedExtraMoves, one.ExtraMoves + other.ExtraMoves, one.OfferedCaptures + other.OfferedCaptures, one.Captures + other.Captures,
        one.OfferedBoth + other.OfferedBoth, one.CapturesOfBoth + other.CapturesOfBoth);

    internal MoveHabits With(ReadOnlySpan<MoveOutcome> offered, TurnEvents chosen)
    {
        var possibleEvents = TurnEvents.None;
        foreach (var move in offered) possibleEvents |= move.Events;
        var offeredExtraMove = Has(possibleEvents, TurnEvents.ExtraMove);
        var offeredCapture = Has(possibleEvents, TurnEvents.Capture);
        var tookExtraMove = Has(chosen, TurnEvents.ExtraMove);
        var tookCapture = Has(chosen, TurnEvents.Capture);
        return this + new MoveHabits(
            offeredExtraMove, tookExtraMove, offeredCapture, tookCapture, offeredExtraMove * offeredCapture, offeredExtraMove * tookCapture);
    }

    private static int Has(TurnEvents events, TurnEvents wanted) => (events & wanted) != 0 ? 1 : 0;
}
