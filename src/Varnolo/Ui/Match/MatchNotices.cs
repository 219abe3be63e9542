using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Online.Referee;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>A line of text above the board, for important news in an online match. It appears and disappears automatically.</summary>
internal abstract partial class MatchNotice : StageletServiceReceiver
{
    private readonly Label _text = new(Typography.Plain) { Fit = TextFit.Shrink };
    private readonly Stagenode _note = new Stagenode("Note").Fill();

    [Injected] private partial IBoardGameService? BoardGameService { get; }

    /// <summary>Returns the text to show now, or null for none.</summary>
    protected abstract CombinedText? FindText(IPvPMatchService match);

    protected override void Awake()
    {
        base.Awake();
        _note.Add(new ClipPlayer(Motions.Rise) { PlaysOnEnable = true });
        _note.Add(new Picture(SlabArt.Slab(ColorScheme.Frame, SlabArt.Pill, 8)));
        _note.Add(new Stagenode("Text") { _text }.Fill(24));
        _note.Active = false;
        Node.Add(_note);
    }

    protected override void Update()
    {
        var text = BoardGameService?.PvPMatchService is { } match ? FindText(match) : null;
        _note.Active = text != null;
        if (text != null) _text.Phrase = text;
    }
}

/// <summary>Shown while the connection is lost. Moves made during that time still count.</summary>
internal sealed class ReconnectingDisplay : MatchNotice
{
    protected override CombinedText? FindText(IPvPMatchService match) => match.IsReconnecting ? Phrases.DuelReconnecting : null;
}

/// <summary>
/// Shown while the opponent has run out of time and doesn't respond, with the number of seconds after which the player wins. Disappears at zero: if the
/// player's own connection was interrupted too, the referee takes longer to decide.
/// </summary>
internal sealed class WaitingForOpponentDisplay : MatchNotice
{
    /// <summary>Excludes the first two seconds, because the opponent's game needs a moment to report a missed turn.</summary>
    private const float MaxSeconds = DuelReferee.DisconnectBufferSeconds - 2;

    protected override CombinedText? FindText(IPvPMatchService match) =>
        match is { IsReconnecting: false, SecondsUntilOpponentIsGone: > 0 and <= MaxSeconds and var seconds }
            ? Phrases.DuelSilence((long)MathF.Ceiling(seconds))
            : null;
}

/// <summary>Shown when the player will lose the match if they miss one more turn.</summary>
internal sealed class DuelForfeitDisplay : MatchNotice
{
    protected override CombinedText? FindText(IPvPMatchService match) => match is { IsReconnecting: false, IsLastChance: true } ? Phrases.DuelLastChance : null;
}
