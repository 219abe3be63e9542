using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>The way to the piggy bank for plain records, which nobody hands any services.</summary>
public sealed class GlobalPiggyBankWorkaround : GlobalServiceWorkaround<PiggyBankManager, GlobalPiggyBankWorkaround>
{
    private GlobalPiggyBankWorkaround() { }
}
