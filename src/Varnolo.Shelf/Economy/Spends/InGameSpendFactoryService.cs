using Varnolo.Core.Services;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Spends;

/// <summary>Creates the same prices as <see cref="InGameSpend"/>, but can be injected as a service.</summary>
internal sealed class InGameSpendFactoryService() : BaseService(autoInitialize: true)
{
    public InGameSpend Create(CurrencyAmount price) => InGameSpend.Of(price);

    public InGameSpend Create(InGameSpendMethod method) => new() { Method = method };

    /// <param name="ads">The number of adverts that the player must watch.</param>
    public InGameSpend Create(int ads) => InGameSpend.Ads(ads);

    protected override Task OnInitialize() => Task.CompletedTask;
}
