/*
 * Polls the online match's service on each update and shows or hides one note, which Awake builds
 * once and leaves inactive.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>Says in a match online that the line is gone, or how long a silent opponent still has.</summary>
public sealed partial class ReconnectingDisplay : StageletServiceReceiver
{
    private readonly Label _text = new(Words.Plain) { Fit = TextFit.Shrink };
    private readonly Stagenode _note = new Stagenode("Note").Fill();

    [Injected] private partial IBoardGameService BoardGameService { get; }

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
        var line = BoardGameService?.PvPMatchService;
        // A lost connection takes precedence over the opponent's silence. Null hides the note,
        // when neither applies or there is no match service. Seconds round up, so 4.2 left is
        // shown as 5.
        var text = line?.IsReconnecting == true ? Phrases.DuelReconnecting : line?.SilenceLeft is { } seconds ? Phrases.DuelSilence((long)MathF.Ceiling(seconds)) : null;
        _note.Active = text != null;
        if (text != null) _text.Says = text;
    }
}
