using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Who plays whom, for three seconds: blue comes from the left, coral from the right.</summary>
public sealed partial class PvPMatchFoundMenu : OnlineMenu
{
    private const float Seconds = 3;

    private static readonly Clip FromLeft = Glide(-1100), FromRight = Glide(1100);
    private static readonly Clip Strike = new(new(ClipProperty.Scale, new(new(0, 0), new(.3f, 0), new(.5f, 1.25f), new(.62f, 1))), new(ClipProperty.Rotation, new(new(0, -20), new(.3f, -20), new(.55f, 0))));

    private double _shown = double.MaxValue;

    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial OnlineStakes Stakes { get; }

    public override GameMenu ViewType => GameMenu.PvPMatchFound;

    protected override bool IsWaiting => true;

    protected override void EnableView()
    {
        base.EnableView();
        UIService.SetTopPanel(TopBarState.None);
        _shown = double.MaxValue;
    }

    protected override void UpdateView()
    {
        if (_shown == double.MaxValue) _shown = Stage.Clock.Time;
        if (Stage.Clock.Time - _shown < Seconds) return;
        _shown = double.PositiveInfinity;
        if (!PvPService.LaunchPvPMatch()) UIService.GoToMenu(PvPService.GetDuel().Parameters.Type == GameType.PwF ? GameMenu.PwFHome : GameMenu.Pvp);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var duel = PvPService.GetDuel();
        var opponent = duel.OpponentProfile;
        var (isOwnFirst, terms) = (duel.Parameters.Terms?.Player1 == Player.PlayerId, duel.Parameters.Terms);
        var isRanked = duel.Parameters.Type == GameType.PvP;
        yield return BuildSide("Player", PlayerName, Faces.Of("You", Palette.Player), Player.Trophies, isOwnFirst ? terms?.Boosts1 : terms?.Boosts2, isLeft: true, isRanked);
        yield return BuildSide("Opponent", CombinedText.Untranslated(opponent?.Username), Faces.Of(opponent?.Username ?? "", Palette.Opponent), opponent?.Trophies ?? 0, isOwnFirst ? terms?.Boosts2 : terms?.Boosts1, isLeft: false, isRanked);
        yield return new Stagenode("Versus", Rect.Around(0, 0, 320, 240)) { new ClipPlayer(Strike) { PlaysOnEnable = true }, new Label(Phrases.DuelVersus, Words.Bold(Words.Prize)) };
        if (isRanked) yield return BuildStakes(opponent);
    }

    private static Clip Glide(float from) => new(new ClipTrack(ClipProperty.X, Curve.Between(from, 0, .45f, Curve.Settle)));

    private Stagenode BuildStakes(Profile? opponent) => Grid.At("At stake", 190, 1500, 700, 112,
        new Picture(SlabArt.Slab(Coat.Frame, SlabArt.Pill, 8)),
        new Label(Phrases.DuelStakes(Stakes.Foresee(isWon: true, opponent?.Trophies ?? 0), LeaguesConfig.GetCoinRewardForLeague(Player.Trophies)), Words.Plain) { Fit = TextFit.Shrink });

    private static Stagenode BuildSide(string side, CombinedText name, Sprite face, int trophies, IReadOnlyList<string>? boosts, bool isLeft, bool isRanked)
    {
        var place = isLeft ? 1 : -1;
        var panel = new Stagenode(side, Rect.Around(isLeft ? -24 : 24, place * 372, 1000, 520))
        {
            new ClipPlayer(isLeft ? FromLeft : FromRight) { PlaysOnEnable = true },
            new Picture(SlabArt.Slab(isLeft ? Coat.Player : Coat.Opponent, 96, 20)),
            new Stagenode("Face", Rect.Around(-place * 290, 10, 340, 340)) { new Picture(face) },
            new Stagenode("Name", Rect.Around(place * 170, 110, 560, 112)) { new Label(name, (isLeft ? Coat.Player : Coat.Opponent).Words(Words.Action)) { Fit = TextFit.Shrink } },
        };
        if (isRanked)
            panel.Add(new Stagenode("League", Rect.Around(place * 170, 8, 480, 88))
            {
                new Stagenode("Badge", Rect.Around(-110, 0, 100, 100)) { new Picture(LeagueArt.Badge(LeaguesConfig.GetLeagueFromTrophies(trophies))) },
                new Stagenode("Trophies", Rect.Around(60, 0, 220, 72)) { new Label(CombinedText.Number(trophies), Words.Bold(Words.Title)) },
            });
        var kinds = (boosts ?? []).Select(BoostKind.Find).OfType<BoostKind>().ToArray();
        for (var i = 0; i < kinds.Length; i++)
            panel.Add(new Stagenode("Boost", Rect.Around(place * 170 + (i - (kinds.Length - 1) / 2f) * 112, -120, 96, 96)) { new Picture(kinds[i].Tile) });
        return panel;
    }
}
