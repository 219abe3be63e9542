using Varnolo.Config;

namespace Varnolo.Economy.Offers;

public sealed class PiggyBankData
{
    public string CurrencyId { get; init; } = "jewel";

    /// <summary>The gems for each rank that a level gains.</summary>
    public int StarMultiplier { get; init; } = 3;

    /// <summary>What lies in a new bank.</summary>
    public int StartAmount { get; init; } = 30;
    public int MaxAmount { get; init; } = 100;

    /// <summary>The next level from which on there is a bank.</summary>
    public int UnlockLevel { get; init; } = 9;
    public string ProductId { get; init; } = "com.brivonne.piggy.1.99";
}

internal interface IPiggyBankConfigProvider : IRemoteConfigDataProvider<PiggyBankData>;

internal sealed class PiggyBankConfig : RemoteConfig<PiggyBankConfig, PiggyBankData>, IPiggyBankConfigProvider
{
    private PiggyBankConfig() { }

    protected override string DataPath => "Data/PiggyBank";
    protected override string RemoteConfigPath => "piggy_bank";
}
