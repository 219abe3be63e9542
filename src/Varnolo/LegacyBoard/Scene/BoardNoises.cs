using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Lets the older board be heard, with the sounds of the newer one.</summary>
internal sealed class BoardNoises
{
    // From G to the C above the next; then the stones begin below again.
    private const int StepsOfStones = 8, G = 3;

    private readonly Dictionary<BoardStepKind, Noise> _steps = new()
    {
        [BoardStepKind.Sow] = new(BoardSounds.SowPlay, .05f),
        [BoardStepKind.Capture] = new(BoardSounds.CaptureEnd),
        [BoardStepKind.FreeTurn] = new(MatchSounds.ExtraTurn),
        [BoardStepKind.Powerup] = new(BoardSounds.Swap),
        [BoardStepKind.Stones] = new(MatchSounds.Draw),
    };

    private readonly Noise _landing = new(BoardSounds.StoneLanding, .006f), _storeLanding = new(BoardSounds.StoreLanding, .006f);
    private int _landed;

    public BoardNoises(IStoneLandingSource stones) => stones.OnStoneLanding += Land;

    public void Tell(BoardStep step)
    {
        if (step.Kind == BoardStepKind.Sow) _landed = 0;
        if (_steps.TryGetValue(step.Kind, out var noise)) noise.Play();
    }

    private void Land(RawStoneLandingData landing)
    {
        var noise = BoardRing.IsPit(landing.SlotIndex) ? _landing : _storeLanding;
        noise.Pitch = Notes.Climb(_landed++ % StepsOfStones, from: G);
        noise.Play();
    }
}
