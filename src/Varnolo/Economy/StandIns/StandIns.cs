using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Store;

namespace Varnolo.Economy.StandIns;

/// <summary>The possible answers to the test store's payment dialog.</summary>
public enum StoreAnswer
{
    Buy,
    Cancel,
    Decline,

    /// <summary>The payment succeeds, but only long after the game has stopped waiting for it.</summary>
    Slow,
}

public enum ReviewResult { Completed = 0, Failed = 1, NotAvailable = 2, Cancelled = 3 }

/// <summary>The windows of the test store and of the local adverts.</summary>
public interface IStandInScreens : IService
{
    Task<StoreAnswer> AskToBuy(StoreProduct product);

    Task<AdOutcome> ShowAdvert(AdType type);
}

/// <summary>
/// Controls the stand-ins for the store and the ad network. By default they ask the player.
/// Testers and tests can set the answers in advance.
/// </summary>
public sealed class StandInAnswers(Stageprefs preferences) : BaseService(autoInitialize: false)
{
    private const string TestStoreKey = "TEST_STORE";

    public StoreAnswer? Store { get; set; }

    /// <summary>The outcome of every advert, or null to let the player watch them. <see cref="AdOutcome.NoneAvailable"/> simulates a lack of adverts.</summary>
    public AdOutcome? Advert { get; set; }

    /// <summary>The outcome of a request for a review. If null, reviews aren't supported.</summary>
    public ReviewResult? Review { get; set; }

    /// <summary>Whether the test store, which takes no money, is open. It's always closed in a release, and testers can close it.</summary>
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
