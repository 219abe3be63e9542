/*
 * Builds the marker of one round as a stack of pictures, one for each RoundState, together with a
 * label for the number, and hands both to a RoundStateView that switches between them.
 */
using Stagix;
using Varnolo.Art;

namespace Varnolo.Boards.Announcements;

internal static class RoundMarkerMold
{
    /// <summary>
    /// Needs an entry for every RoundState, since RoundStateView throws for a state that has no
    /// node.
    /// </summary>
    private static readonly (RoundState State, ColorScheme ColorScheme)[] ColorSchemes =
    [
        (RoundState.UpComing, ColorScheme.Off),
        (RoundState.Current, ColorScheme.Sun),
        (RoundState.Win, ColorScheme.Player),
        (RoundState.Loss, ColorScheme.Opponent),
    ];

    public static readonly Stagemold Mold = new(Build);

    private static Stagenode Build()
    {
        var number = new Label(BoardTypography.Tag);
        // The same nodes go into the view's dictionary and into the tree, so activating one there
        // changes the marker.
        var states = ColorSchemes.ToDictionary(
            static look => look.State,
            static look => new Stagenode(look.State.ToString()) { new Picture(SlabArt.Slab(look.ColorScheme, SlabArt.Pill, 6)) }.Fill());
        return new Stagenode("Round", Rect.Around(0, 0, 72, 44))
        {
            new RoundStateView { RoundText = [number], States = states },
            states.Values,
            new Stagenode("Number") { number }.Fill(),
        };
    }
}
