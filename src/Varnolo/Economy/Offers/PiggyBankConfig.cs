using Varnolo.Config;

namespace Varnolo.Economy.Offers;

public sealed class PiggyBankData
{
    public string CurrencyId { get; init; } = "jewel";

    /// <summary>The gems for each star that the player gains in a level.</summary>
    public int StarMultiplier { get; init; } = 3;

    /// <summary>The number of gems in a new bank.</summary>
    public int StartAmount { get; init; } = 30;
    public int MaxAmount { get; init; } = 100;

    /// <summary>Players get a piggy bank when they reach this level.</summary>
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
