using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Store;

namespace Varnolo.Economy.StandIns;

/// <summary>What the player, or who tests, can answer to the sheet of the test store.</summary>
public enum StoreAnswer
{
    Buy,
    Cancel,
    Decline,

    /// <summary>The payment arrives, but much later than anybody waits.</summary>
    Slow,
}

public enum ReviewResult { Completed = 0, Failed = 1, NotAvailable = 2, Cancelled = 3 }

/// <summary>The windows of the test store and of the adverts that run without a network.</summary>
public interface IStandInScreens : IService
{
    Task<StoreAnswer> AskToBuy(StoreProduct product);

    Task<AdOutcome> ShowAdvert(AdType type);
}

/// <summary>
/// How what stands in for store and advertisers behaves. Left alone it asks the player; testers and tests may fix the
/// answers beforehand.
/// </summary>
public sealed class StandInAnswers(Stageprefs preferences) : BaseService(autoInitialize: false)
{
    private const string TestStoreKey = "TEST_STORE";

    public StoreAnswer? Store { get; set; }

    /// <summary>With <see cref="AdOutcome.NoneAvailable"/> there are no adverts at all.</summary>
    public AdOutcome? Advert { get; set; }

    /// <summary>What has become of a review. Without an answer this machine has nowhere to write one.</summary>
    public ReviewResult? Review { get; set; }

    /// <summary>Whether a store that takes no money sells what only money buys: never in a release, and for testers unless they switch it off.</summary>
    public bool HasTestStore
    {
        get => TesterBuild.IsOn && preferences.GetInt(TestStoreKey, 1) == 1;
        set
        {
            preferences.Set(TestStoreKey, value ? 1 : 0);
            preferences.Save();
        }
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
