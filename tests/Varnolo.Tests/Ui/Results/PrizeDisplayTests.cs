/*
 * Displays prizes through a PrizeDisplayManager on a headless stage, then checks the texts on
 * screen and the completion callback. Show has to come first: it puts the manager into a scene and
 * steps one frame before a test hands it prizes. Read then collects the label texts of the
 * displayers that are shown.
 */
using Stagix;
using Varnolo.Players.Prizes;
using Varnolo.Tests.Players;
using Varnolo.Ui.Results.Prizes;

namespace Varnolo.Tests.Ui.Results;

public sealed class PrizeDisplayTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly PlayerFixture _fixture = new();

    [Fact]
    public void Equal_prizes_are_combined_only_for_display()
    {
        var manager = Show(animated: false);
        // The two gem prizes are not neighbours, yet they merge into 10 + 20 = "+30" at the place
        // of the first. The two wares differ, so they stay apart.
        Prize[] prizes =
        [
            Gems(10),
            new(_fixture.Currency("coin").OfAmount(5)),
            new(_fixture.Ware("boost_swap_item").OfAmount(2)),
            Gems(20),
            new(_fixture.Ware("boost_incinerate_item").OfAmount(1)),
        ];
        manager.DisplayPrizes(prizes);
        Assert.Equal(["+30", "+5", "×2", "×1"], Read(manager));
        // The sum must not be written back into the caller's prize, which still holds 10.
        Assert.Equal(10, prizes[0].CurrencyAmount.IntValue);
    }

    [Theory]
    [InlineData(false, 3)]
    [InlineData(true, 3)]
    [InlineData(false, 0)]
    public void Showing_prizes_calls_back_exactly_once(bool skips, int count)
    {
        var manager = Show(animated: true);
        var callbackCount = 0;
        Prize[] prizes = [Gems(10), new(_fixture.Currency("coin").OfAmount(5)), new(_fixture.Ware("boost_swap_item").OfAmount(2))];
        manager.DisplayPrizes(prizes.Take(count)).Then(() => callbackCount++);
        _host.Run(.6f);
        for (var i = 0; skips && i < 2; i++) manager.SkipShowing();
        // After .6 seconds, three prizes without skips are still being shown, so the count is 0.
        // Skipping, or having no prizes, has finished by then.
        Assert.Equal(skips || count == 0 ? 1 : 0, callbackCount);
        _host.Run(3);
        Assert.Equal(1, callbackCount);
        Assert.Equal(count, Read(manager).Count);
    }

    public void Dispose() => _host.Dispose();

    private PrizeDisplayManager Show(bool animated)
    {
        var manager = new PrizeDisplayManager { Animated = animated };
        _host.Stage.Scenes.Show("Prizes", [new("Prizes") { manager, new HorizontalGroup() }]);
        _host.Step();
        return manager;
    }

    private Prize Gems(int amount) => new(_fixture.Currency("jewel").OfAmount(amount));

    private static List<string> Read(PrizeDisplayManager manager) =>
        [.. manager.PrizeDisplayers.Where(static displayer => displayer.IsShown).Select(static displayer => displayer.Node.AllBelow<Label>().First().Text)];
}
