using System.Runtime.CompilerServices;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Online;

/// <summary>Members of <see cref="IPwFService"/> that the game doesn't use.</summary>
internal static class PwFServiceExtensions
{
    private static readonly ConditionalWeakTable<IPwFService, StrongBox<InGameSpendMethod>> SpendMethods = [];

    extension(IPwFService service)
    {
        /// <summary>How the next room is paid for, as of the last call of <see cref="GetCurrentSpendMethod"/>.</summary>
        public InGameSpendMethod CurrentSpendMethod => SpendMethods.TryGetValue(service, out var method) ? method.Value : InGameSpendMethod.Free;

        public InGameSpendMethod GetCurrentSpendMethod()
        {
            var method = service.UpdateSpendMethod();
            SpendMethods.AddOrUpdate(service, new(method));
            return method;
        }
    }
}
