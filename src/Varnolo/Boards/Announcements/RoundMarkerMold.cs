using Stagix;
using Varnolo.Art;
using Type = Varnolo.Art.Type;

namespace Varnolo.Boards.Announcements;

internal static class RoundMarkerMold
{
    private static readonly (RoundState State, Coat Coat)[] Coats =
    [
        (RoundState.UpComing, Coat.Off),
        (RoundState.Current, Coat.Sun),
        (RoundState.Win, Coat.Player),
        (RoundState.Loss, Coat.Opponent),
    ];

    public static readonly Stagemold Mold = new(Build);

    private static Stagenode Build()
    {
        var number = new Label(Type.Tag);
        var states = Coats.ToDictionary(
            static look => look.State, static look => new Stagenode(look.State.ToString()) { new Picture(SlabArt.Slab(look.Coat, SlabArt.Pill, 6)) }.Fill());
        return new Stagenode("Round", Rect.Around(0, 0, 72, 44))
        {
            new RoundStateView { RoundText = [number], States = states },
            states.Values,
            new Stagenode("Number") { number }.Fill(),
        };
    }
}
