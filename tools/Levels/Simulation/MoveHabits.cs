using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Search;

namespace Levels.Simulation;

/// <summary>What somebody does who could move again or capture: by this, players come to know an opponent.</summary>
/// <param name="OfferedExtraMoves">How often another move could be had.</param>
/// <param name="OfferedBoth">How often there was a choice between another move and a capture.</param>
/// <param name="CapturesOfBoth">How often the capture was chosen then.</param>
public readonly record struct MoveHabits(int OfferedExtraMoves, int ExtraMoves, int OfferedCaptures, int Captures, int OfferedBoth, int CapturesOfBoth)
{
    public static MoveHabits operator +(MoveHabits one, MoveHabits other) => new(
        one.OfferedExtraMoves + other.OfferedExtraMoves, one.ExtraMoves + other.ExtraMoves, one.OfferedCaptures + other.OfferedCaptures, one.Captures + other.Captures,
        one.OfferedBoth + other.OfferedBoth, one.CapturesOfBoth + other.CapturesOfBoth);

    internal MoveHabits With(ReadOnlySpan<MoveOutcome> offered, TurnEvents chosen)
    {
        var all = TurnEvents.None;
        foreach (var move in offered) all |= move.Events;
        var extraMove = Has(all, TurnEvents.ExtraMove);
        var capture = Has(all, TurnEvents.Capture);
        var took = Has(chosen, TurnEvents.ExtraMove);
        var captured = Has(chosen, TurnEvents.Capture);
        return this + new MoveHabits(extraMove, took, capture, captured, extraMove * capture, extraMove * captured);
    }

    private static int Has(TurnEvents events, TurnEvents wanted) => (events & wanted) != 0 ? 1 : 0;
}
