using Stagix;
using Varnolo.Art;
using Type = Varnolo.Art.Type;

namespace Varnolo.Boards.Announcements;

internal static class RoundMarkerMold
{
    private static readonly (RoundState State, Sprite Badge)[] Badges =
    [
        (RoundState.UpComing, PanelArt.Off),
        (RoundState.Current, PanelArt.Sun),
        (RoundState.Win, PanelArt.Player),
        (RoundState.Loss, PanelArt.Opponent),
    ];

    public static readonly Stagemold Mold = new(Build);

    private static Stagenode Build()
    {
        var number = new Label("", Type.Tag);
        var states = Badges.ToDictionary(static badge => badge.State, static badge => new Stagenode(badge.State.ToString()) { new Picture(badge.Badge) }.Fill());
        return new Stagenode("Round", Rect.Around(0, 0, 72, 44))
        {
            new RoundStateView { RoundText = [number], States = states },
            states.Values,
            new Stagenode("Number") { number }.Fill(),
        };
    }
}
