using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>A line above the board for what matters in a match online. It comes and goes by itself.</summary>
internal abstract partial class LineNote : StageletServiceReceiver
{
    private readonly Label _text = new(Words.Plain) { Fit = TextFit.Shrink };
    private readonly Stagenode _note = new Stagenode("Note").Fill();

    [Injected] private partial IBoardGameService? BoardGameService { get; }

    /// <summary>What there is to say now; null for nothing.</summary>
    protected abstract CombinedText? Find(IPvPMatchService match);

    protected override void Awake()
    {
        base.Awake();
        _note.Add(new ClipPlayer(Motions.Rise) { PlaysOnEnable = true });
        _note.Add(new Picture(SlabArt.Slab(Coat.Frame, SlabArt.Pill, 8)));
        _note.Add(new Stagenode("Text") { _text }.Fill(24));
        _note.Active = false;
        Node.Add(_note);
    }

    protected override void Update()
    {
        var text = BoardGameService?.PvPMatchService is { } match ? Find(match) : null;
        _note.Active = text != null;
        if (text != null) _text.Says = text;
    }
}

/// <summary>The line is gone; what is played meanwhile counts all the same.</summary>
internal sealed class ReconnectingDisplay : LineNote
{
    protected override CombinedText? Find(IPvPMatchService match) => match.IsReconnecting ? Phrases.DuelReconnecting : null;
}

/// <summary>The opponent lets his time pass, and after so many seconds he counts as gone.</summary>
internal sealed class WaitingForOpponentDisplay : LineNote
{
    protected override CombinedText? Find(IPvPMatchService match) =>
        match is { IsReconnecting: false, SilenceLeft: { } seconds } ? Phrases.DuelSilence((long)MathF.Ceiling(seconds)) : null;
}

/// <summary>The player has let so many turns pass that one more loses the match.</summary>
internal sealed class DuelForfeitDisplay : LineNote
{
    protected override CombinedText? Find(IPvPMatchService match) => match is { IsReconnecting: false, IsLastChance: true } ? Phrases.DuelLastChance : null;
}
