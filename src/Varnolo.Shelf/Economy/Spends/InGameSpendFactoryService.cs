using Varnolo.Core.Services;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Spends;

/// <summary>Makes prices, for whoever shall not know how: <see cref="InGameSpend"/> makes the same ones.</summary>
internal sealed class InGameSpendFactoryService() : BaseService(autoInitialize: true)
{
    public InGameSpend Create(CurrencyAmount price) => InGameSpend.Of(price);

    public InGameSpend Create(InGameSpendMethod method) => new() { Method = method };

    /// <param name="ads">How many adverts it takes.</param>
    public InGameSpend Create(int ads) => InGameSpend.Ads(ads);

    protected override Task OnInitialize() => Task.CompletedTask;
}
