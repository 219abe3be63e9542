using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>Gives plain records, which have no injected services, access to the piggy bank: <c>GlobalPiggyBankWorkaround.Instance.Service</c>.</summary>
public sealed class GlobalPiggyBankWorkaround : GlobalServiceWorkaround<PiggyBankManager, GlobalPiggyBankWorkaround>
{
    private GlobalPiggyBankWorkaround() { }
}
