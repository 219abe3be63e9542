/*
 * Shows a note about the friend's rematch answer, styled differently for a request and for a
 * departure. Show can be called on every update, because it only touches the note when the answer
 * differs from the last one.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>Shows whether the friend wants a rematch or has left.</summary>
internal sealed class RematchRequestDisplay : Widget
{
    private readonly Label _text = new() { Fit = TextFit.Shrink };
    private readonly Picture _slab = new();
    private readonly Stagenode _note = new Stagenode("Note").Fill();
    private RematchAnswer _shownAnswer;

    public override Vector2 PreferredSize => new(760, 96);

    public void Show(string friend, RematchAnswer answer)
    {
        // Without this check, repeated calls would restart the pop animation each time.
        if (answer == _shownAnswer) return;
        _shownAnswer = answer;
        // Switching the node off and on again makes its clip play for the new answer. For None it
        // simply stays off.
        _note.Active = false;
        if (answer == RematchAnswer.None) return;
        var isWanted = answer == RematchAnswer.WantsRematch;
        var colorScheme = isWanted ? ColorScheme.Sun : ColorScheme.Frame;
        var name = CombinedText.Untranslated(friend);
        _slab.Sprite = SlabArt.Slab(colorScheme, SlabArt.Pill, 8);
        _text.Style = colorScheme.TextStyle(FontSize.Line);
        _text.Phrase = isWanted ? Phrases.FriendsAgain(name) : Phrases.FriendsGone(name);
        _note.Active = true;
    }

    protected override void Build()
    {
        // Hidden at first, so the empty slab isn't seen before there is an answer.
        _note.Active = false;
        _note.Add(new ClipPlayer(Motions.Pop) { PlaysOnEnable = true });
        _note.Add(_slab);
        _note.Add(new Stagenode("Text") { _text }.Fill(24));
        Node.Add(_note);
    }
}
