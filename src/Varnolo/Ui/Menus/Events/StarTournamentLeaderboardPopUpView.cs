/*
 * Shows the standings of the active star tournament as a scrolling list, with the player's next
 * prize above it and a countdown below. The instance Build reads the tournament and the standings
 * from the services and passes them, with callbacks, to the static Build, which finds the rival
 * and the prize and lays out the frame. The list fills its row widgets through ShowRow and Setup.
 * When the countdown ends, EndTournament either replaces the popup with the reward or reports the
 * expiry.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session.Flow;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>
/// The leaderboard of a star tournament. It opens at the player's row, and shows the next better prize and how many stars they need for it.
/// </summary>
internal sealed partial class StarTournamentLeaderboardPopUpView : EventPopup
{
    /// <summary>
    /// The list's frame has room for five rows with half a gap each, plus three gaps; the list
    /// inside is one gap shorter. RowHeight has to match the height in
    /// StarTournamentPlayerPosition.PreferredSize.
    /// </summary>
    private const int VisibleRows = 5;
    private const float RowHeight = 104, ListHeight = 3 * Grid.Gap + VisibleRows * (RowHeight + Grid.Gap / 2);

    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial IStarTournamentSaveDataProvider SaveData { get; }
    [Injected] private partial EventRewards Rewards { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    public override PopupMenu ViewType => PopupMenu.StarTournamentLeaderboard;

    /// <summary>
    /// Yields nothing without an active tournament, so UpdateView finds no children and closes the
    /// popup. Such a visit isn't counted as a view.
    /// </summary>
    protected override IEnumerable<Stagenode> Build()
    {
        if (!SaveData.HasActiveTournament(out var active)) yield break;
        SaveData.IncrementLeaderboardViewCount();
        yield return Build(
            active,
            Tournaments.GetStandings(),
            getPrize: position => Rewards.Find(active.GetChestIdForPosition(position)),
            Sprites.Resource,
            close: Leave,
            help: () => UIService.ShowPopup(PopupMenu.StarTournamentInfo),
            ended: EndTournament);
    }

    /// <summary>
    /// The standings must contain the player's row, or First throws. They must also run from the
    /// best place down, because the list opens at index Position - 1 and FindRival takes the last
    /// match.
    /// </summary>
    internal static PopupFrame Build(
        ActiveStarTournament tournament, IReadOnlyList<StarTournamentPositionModel> standings, Func<int, Chest> getPrize,
        SpriteRepository? sprites, Action close, Action help, Action ended)
    {
        var texts = tournament.Config.StarTournamentViewData;
        var player = standings.First(static row => row.IsPlayer);
        // If places 4 to 10 share a chest and the player is in place 7, the rival is place 3 and
        // the popup shows that place's chest. With 40 stars against the player's 35, the text asks
        // for 40 - 35 + 1 = 6. Without a rival, the player sees the chest of their own place.
        var rival = FindRival(tournament, standings, player);
        var prize = EventLook.Describe([getPrize((rival ?? player).Position)], sprites).ToArray();
        var rows = new ScrollList<StarTournamentPlayerPosition>(RowHeight, static () => new(), ShowRow)
        {
            Count = standings.Count,
            InitialIndex = player.Position - 1,
        };
        return new PopupFrame(Phrases.TournamentPlace(player.Position).ToUpper())
        {
            ColorScheme = EventLook.GetColorScheme(texts),
            Body =
            [
                EventLook.BuildPrizeLine(DescribeNextPrize(rival, player)),
                .. prize.Length > 0 ? [new RewardSlots(prize)] : Array.Empty<Stagenode>(),
                new Stagenode("Standings", Rect.Around(0, 0, PopupFrame.ContentWidth, ListHeight))
                {
                    new Picture(SlabArt.Socket),
                    rows.In(Rect.Around(0, 0, PopupFrame.ContentWidth - 2 * Grid.Gap, ListHeight - Grid.Gap)),
                },
                EventLook.BuildClock(tournament.EndTime, ended, texts.TimeLeftText),
            ],
            Main = new MainButton(CombinedText.FromTable(texts.LeaderBoardButtonText), close),
            Close = close,
            Help = help,
        };

        void ShowRow(StarTournamentPlayerPosition row, int index) => row.Setup(standings[index], getPrize(standings[index].Position));
    }

    /// <summary>Returns whom the player has to overtake for a better prize. Null if there is none.</summary>
    private static StarTournamentPositionModel? FindRival(
        ActiveStarTournament tournament, IReadOnlyList<StarTournamentPositionModel> standings, StarTournamentPositionModel player)
    {
        // Compares chest IDs, not just places, to pass over players above who would get the same
        // prize. The last match is the nearest one above the player.
        var prize = tournament.GetChestIdForPosition(player.Position);
        return standings.LastOrDefault(row => row.Position < player.Position && tournament.GetChestIdForPosition(row.Position) != prize);
    }

    /// <summary>Says how many stars the player needs for a better prize: one more than the rival's lead, because a tie isn't enough.</summary>
    private static CombinedText DescribeNextPrize(StarTournamentPositionModel? rival, StarTournamentPositionModel player) =>
        rival == null ? Phrases.TournamentBest : Phrases.TournamentNext(rival.StarCount - player.StarCount + 1);

    /// <summary>Shows the result immediately if the player is looking at the leaderboard.</summary>
    private void EndTournament()
    {
        // If another popup is the current one, the reward doesn't replace it. GameEvent is told of
        // the expiry instead, as it is when there is no reward to claim.
        if (UIService.CurrentPopup == ViewType && Tournaments.HasOutstandingRewards())
            UIService.ShowPopup(PopupMenu.StarTournamentReward, replaceCurrentPopup: true);
        else GameEvent.PopupTimerExpired(ViewType);
    }
}

/// <summary>A row of the leaderboard: the place, the player, their stars and their prize.</summary>
internal sealed class StarTournamentPlayerPosition : Widget
{
    private static readonly ColorScheme[] Medals = [ColorScheme.Sun, ColorScheme.Of(new(0xB8, 0xC4, 0xDC)), ColorScheme.Of(new(0xD0, 0x84, 0x4C))];

    private readonly Picture _slab = new(), _medal = new(), _face = new(), _prize = new();
    private readonly Label _position = new(Typography.Plain) { Fit = TextFit.Shrink },
        _name = new(Typography.Plain) { Align = TextAlign.Left, Fit = TextFit.Shrink },
        _stars = new(Typography.Plain) { Fit = TextFit.Shrink };

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 104);

    /// <summary>
    /// Sets each part that depends on the row and switches the medal and the prize both on and off,
    /// so a widget can be filled again without showing leftovers.
    /// </summary>
    public void Setup(StarTournamentPositionModel row, Chest prize)
    {
        var isYou = row.IsPlayer;
        _slab.Sprite = SlabArt.Slab(isYou ? ColorScheme.Player : ColorScheme.Panel, 36, 8);
        // Places count from 1: place 1 takes Medals[0], place 3 takes Medals[2], and from place 4
        // on only the number is shown.
        _medal.Enabled = row.Position <= Medals.Length;
        if (_medal.Enabled) _medal.Sprite = SlabArt.Slab(Medals[row.Position - 1], SlabArt.Pill, 6);
        _face.Sprite = isYou ? Faces.Of(Cast.You.Id, Palette.Sun) : Faces.OfPerson(row.PlayerName, Palette.Opponent);
        _position.SetNumber(row.Position);
        _name.Phrase = isYou && row.PlayerName.Length == 0 ? Phrases.ScoreYou : CombinedText.Untranslated(row.PlayerName);
        _stars.SetNumber(row.StarCount);
        _prize.Enabled = prize != Chest.None;
        if (_prize.Enabled) _prize.Sprite = StarChestPopup.GetPicture(prize);
    }

    protected override void Build()
    {
        // Measures from both edges, because the list is narrower than PreferredSize. The name ends
        // 320 + 128 = 448 from the left and the star begins 232 + 28 = 260 from the right, so they
        // would overlap in a row narrower than 708.
        var left = -Node.Size.X / 2;
        var right = Node.Size.X / 2;
        Node.Add(_slab);
        Add("Medal", left + 56, 72, 72, _medal);
        Add("Position", left + 56, 72, 64, _position);
        Add("Face", left + 140, 80, 80, _face);
        Add("Name", left + 320, 256, 64, _name);
        Add("Star", right - 232, 56, 56, new Picture(TreasureArt.Star));
        Add("Stars", right - 164, 80, 64, _stars);
        Add("Prize", right - 68, 80, 80, _prize);
        Node.Add(new RtlLayout());
    }

    private void Add(string name, float x, float width, float height, Stagelet thing) =>
        Node.Add(new Stagenode(name, Rect.Around(x, 4, width, height)) { thing });
}
