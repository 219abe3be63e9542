/*
 * Tests the amounts of stackable wares, the arithmetic of currencies and the matching of stocks to
 * kinds of ware, with a new PlayerFixture for each test.
 */
using Varnolo.Players.Mercantile;

namespace Varnolo.Tests.Players;

public class InventoryTests
{
    private readonly PlayerFixture _fixture = new();

    [Fact]
    public void Stackable_wares_add_up_and_run_out()
    {
        var inventory = new MultiWareInventory();
        var ware = _fixture.Ware("boost_swap_item");
        var amounts = new List<int>();
        inventory.OnMultiwareItemAmountChanged += item => amounts.Add(item.Amount);

        inventory.AddMultiWare(new("a", ware, 2));
        inventory.AddMultiWare(new("b", ware, 3));
        Assert.Equal(new("a", ware, 5), Assert.Single(inventory.MultiItems));
        Assert.False(inventory.RemoveMultiWare(ware.OfAmount(6), abortIfPartialRemoval: true));
        Assert.True(inventory.RemoveMultiWare(ware.OfAmount(6), removeIfEmpty: true));
        Assert.Empty(inventory.MultiItems);
        inventory.AddMultiWare(ware.OfAmount(int.MaxValue));
        inventory.AddMultiWare(ware.OfAmount(1));
        // One event for each successful call: 2, then 2 + 3 = 5, then 0. The refused removal of 6
        // from 5 raises none, and adding 1 to int.MaxValue stays there instead of overflowing.
        Assert.Equal([2, 5, 0, int.MaxValue, int.MaxValue], amounts);
    }

    [Fact]
    public void Integer_currencies_drop_fractions_and_different_currencies_cannot_be_added()
    {
        var gems = _fixture.Currency("jewel");
        var coins = _fixture.Currency("coin");
        Assert.Equal(-2, gems.OfAmount(-2.9).Value);
        // The product is 4.5, which is why it compares greater than 4 while Value and equality see
        // 4.
        var more = gems.OfAmount(3) * 1.5f;
        Assert.True(more > gems.OfAmount(4));
        Assert.Equal(4, more.Value);
        Assert.Equal(gems.OfAmount(4), more);
        var failure = Assert.Throws<InvalidOperationException>(() => coins.OfAmount(1) + gems.OfAmount(1));
        Assert.Equal("Attempt to add currency Jewel and Coin", failure.Message);
    }

    /// <summary>
    /// A blank kind accepts the hat too; otherwise the whole word has to match, ignoring case.
    /// </summary>
    [Theory]
    [InlineData("  ", "hat", true)]
    [InlineData("Hat", "hat", true)]
    [InlineData("Hat", "hats", false)]
    public void A_stock_accepts_only_its_own_kind_of_ware(string stock, string ware, bool fits) => Assert.Equal(fits, new Stock(stock, new()).CanHaveWare(ware));
}
