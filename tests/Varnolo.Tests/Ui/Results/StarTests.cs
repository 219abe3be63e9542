/*
 * Checks how ranks appear as stars, how the animated row ends, and how newly won stars fly to
 * their receivers. Each test puts its rows into a scene first, then displays a rank and waits for
 * the callback where frames are needed. Read turns a row into a short text for comparison, and
 * Receiver records what a flight delivers.
 */
using Stagix;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Results.Stars;

namespace Varnolo.Tests.Ui.Results;

public sealed class StarTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    /// <summary>
    /// In the expected text a digit is a filled star and a dash an empty one. Rank Two gives "12-",
    /// while Superb gives just "4", because the normal stars are then hidden.
    /// </summary>
    [Theory]
    [InlineData(Rank.None, "---")]
    [InlineData(Rank.Two, "12-")]
    [InlineData(Rank.Superb, "4")]
    [InlineData(Rank.Perfect, "5")]
    public void A_rank_is_shown_as_several_stars_or_one_special_star(Rank rank, string expected)
    {
        var staticRow = SmallStarRow.Build(40);
        var animatedRow = StarRow.BuildAnimated();
        _host.Stage.Scenes.Show("Stars", [staticRow.In(Rect.Around(0, 0, 400, 100)), animatedRow.In(Rect.Around(0, 300, 400, 100))]);
        staticRow.DisplayRank(rank);
        var isOver = false;
        animatedRow.DisplayRankAnimated(rank).Then(() => isOver = true);
        _host.RunUntil(() => isOver);
        // The rows are read a second after the callback, so a late change would show as well.
        _host.Run(1);
        Assert.Equal(expected, Read(staticRow));
        Assert.Equal(expected, Read(animatedRow));
    }

    [Fact]
    public void The_star_animation_ends_immediately_if_a_star_cannot_be_shown()
    {
        var stars = StarRow.BuildAnimated();
        _host.Stage.Scenes.Show("Stars", [stars.In(Rect.Around(0, 0, 400, 100))]);
        // The second star is needed for rank Two but is inactive. The callback has to come within
        // the call itself, as no frame is run before the check.
        stars.Stars[1].Node.Active = false;
        var isOver = false;
        stars.DisplayRankAnimated(Rank.Two).Then(() => isOver = true);
        Assert.True(isOver);
    }

    [Fact]
    public void New_stars_fly_to_every_available_receiver()
    {
        var chest = new Receiver();
        var bar = new Receiver();
        var unavailable = new Receiver { IsAvailable = false };
        var display = new StarAbsorbDisplay { RankDisplay = SmallStarRow.Build(40) };
        _host.Stage.Scenes.Show("Stars", [
            new("Node") { display, display.RankDisplay.In(Rect.Around(0, 0, 400, 100)) },
            new("Chest", Rect.Around(0, 700, 10, 10)) { chest },
            new("Bar", Rect.Around(300, 700, 10, 10)) { bar },
        ]);
        var isOver = false;
        // The player already had rank One, so that star is filled at once ("1--"). Only stars 2
        // and 3 fly.
        display.ShowAndFlyStars(Rank.Three, [chest, unavailable, bar], Rank.One).Then(() => isOver = true);
        Assert.Equal("1--", Read(display.RankDisplay));
        _host.RunUntil(() => isOver);
        _host.Run(.2f);
        Assert.Equal("123", Read(display.RankDisplay));
        Assert.Equal(2, chest.AnnouncedStars);
        // The chest gets four AddStar calls for two announced stars, so a receiver must not count
        // calls as stars. The bar's list is therefore compared without its repeats.
        Assert.Equal(4, chest.Stars.Count);
        Assert.Empty(unavailable.Stars);
        Assert.Equal([Rank.Two, Rank.Three], bar.Stars.Distinct());
    }

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// A star that is neither filled nor visibly empty adds nothing to the text. Some stars have no
    /// empty picture at all, hence the null check.
    /// </summary>
    private static string Read(RankDisplay display) =>
        string.Concat(display.Stars.Where(static star => star.Filled.Active || star.Empty?.Active == true)
            .Select(static star => star.Filled.Active ? $"{(int)star.Rank}" : "-"));

    internal sealed class Receiver : Stagelet, IStarReceiver
    {
        public bool IsAvailable { get; init; } = true;
        public int AnnouncedStars { get; private set; }
        public List<Rank> Stars { get; } = [];

        public Stagenode GetTransform() => Node;
        public void AddStar(Star star) => Stars.Add(star.Rank);
        public void SetUpStars(IReadOnlyList<Star> stars) => AnnouncedStars = stars.Count;
    }
}
