/*
 * Exercises small components on their own, each test with a few objects that it builds itself. The
 * checks cover event names that analytics refuses, the order in which a trade pays its prices,
 * timed effects on nodes, language codes and sorting by gender. Only the test of timed effects
 * needs a headless host, whose clock it advances by hand. The nested Price is a trade item with a
 * preset outcome.
 */
using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Languages;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit.Displays;
using static Varnolo.Players.Mercantile.TradeItem;

namespace Varnolo.Tests.Shelf;

/// <summary>Tests components that the game doesn't currently use.</summary>
public sealed class ShelfTests
{
    [Theory]
    [InlineData("1st_win", "level", "invalid characters")]
    [InlineData("ga_session", "level", "is reserved")]
    [InlineData("won", "quantity_bonus", "is reserved")]
    [InlineData("won", "level", null)]
    public void Events_that_analytics_would_reject_are_detected(string name, string parameter, string? issue)
    {
        var debugger = new FirebaseAnalyticsDebugger();
        debugger.LogEvent(name, [], new() { [parameter] = 3 });
        var issues = debugger.GetRecentEvents(5).Single().Issues;
        if (issue == null) Assert.Empty(issues);
        else Assert.Contains(issue, Assert.Single(issues));
    }

    [Theory]
    [InlineData(TradeOperationResult.Success, "tree, stone", true)]
    [InlineData(TradeOperationResult.Failure, "tree", false)]
    public void A_trade_pays_its_prices_from_last_to_first_until_one_fails(TradeOperationResult stone, string paid, bool isMade)
    {
        // Payment runs from the end of the list, so tree is paid before stone. If stone then
        // fails, PricesGiven holds just tree and the callback doesn't run.
        var trade = new Trade { Prices = [new("stone", new Price(stone)), new("tree", new Price(TradeOperationResult.Success))] };
        var made = false;
        trade.MakeTrade(() => made = true);
        Assert.Equal(paid, string.Join(", ", trade.PricesGiven.Select(static price => price.Value)));
        Assert.Equal(isMade, made);
    }

    [Fact]
    public void Rotator_Fader_and_Visibility_rotate_fade_and_hide_their_nodes()
    {
        using var host = new HeadlessHost();
        var fader = new Fader { Delay = .5f, Time = .5f };
        var group = new Group { Alpha = 0 };
        var other = new Visibility();
        var follower = new Stagenode("Follower");
        follower.Add(new Visibility { VisibilityTargets = Visibility.Targets.List, VisibilitySet = [other] });
        var wheel = new Stagenode("Wheel") { new Rotator { Degrees = false, RotationPerSecond = .25f } };
        host.Stage.Scenes.Show("Shelf", [wheel, new("Faded") { group, fader }, new("Other") { other }, follower]);
        host.Step();
        fader.Show();
        other.Node.Active = false;
        // The fade starts after .5 seconds and takes another .5. At .4 seconds alpha is still 0,
        // and at 1.1 it has reached 1.
        host.Run(.4f);
        Assert.Equal(0f, group.Alpha);
        Assert.False(follower.Active);
        other.Node.Active = true;
        host.Run(.7f);
        Assert.Equal(1f, group.Alpha);
        Assert.True(follower.Active);
        // With Degrees off, the speed counts in turns: .25 turns × 1.1 seconds × 360 = 99 degrees.
        // The tolerance of 3 leaves room for the extra step before the runs.
        Assert.Equal(99, wheel.Rotation, 3f);
    }

    [Theory]
    [InlineData("English", "en")]
    [InlineData("CHINESE", "zh")]
    [InlineData("ChineseSimplified", "")]
    [InlineData("Faroese", "")]
    public void Language_codes_are_looked_up_by_English_language_name(string name, string code)
    {
        Assert.Equal(code, LanguageCode.GetCode(name));
        // The reverse lookup runs only for names that have a code, and it ignores case since the
        // input may be in capitals, as in CHINESE.
        if (code.Length > 0) Assert.Equal(name, LanguageCode.GetName(code), ignoreCase: true);
    }

    [Fact]
    public void Items_matching_the_players_gender_are_listed_first()
    {
        var look = new Look();
        look.Equip(Make("body", Gender.Female));
        Ware[] stock = [Make("cap", Gender.Male), Make("scarf", null), Make("tiara", Gender.Female)];
        // Sorting by a constant keeps the stock order and gives ThenByGender an ordered sequence
        // to refine. The stock is listed in the reverse of the expected order, so an unsorted
        // result would fail.
        Assert.Equal(["tiara", "scarf", "cap"], stock.OrderBy(static _ => 0).ThenByGender(look).Select(static ware => ware.ID));

        static Ware Make(string id, Gender? gender)
        {
            var piece = new AvatarComponent(id);
            var node = new Stagenode(id) { piece };
            if (gender is { } value) node.Add(new GenderDeclaration(value));
            return new(id) { Stagelet = piece };
        }
    }

    /// <summary>
    /// OnGive answers at once with the given result, so the test can check the trade without
    /// waiting.
    /// </summary>
    private sealed class Price(TradeOperationResult result) : TradeItem
    {
        public override TradeItemType Type => TradeItemType.Sellable;
        public override Type TradeValues => typeof(string);
        public override void OnGive(Action<TradeOperationResult> onCompleted) => onCompleted(result);
        public override void OnGiveRollback(Action<TradeOperationResult> onCompleted) { }
        public override void OnReceive(Action<TradeOperationResult> onCompleted) { }
        public override void OnReceiveRollback(Action<TradeOperationResult> onCompleted) { }
    }
}
