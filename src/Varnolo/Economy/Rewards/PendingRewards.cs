using System.Security.Cryptography;
using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Rewards;

/// <summary>
/// What the player has won and is still being shown. It is saved before anybody opens or counts anything, and granted
/// once: when the player takes it, or at the next start if he left in between.
/// </summary>
public interface IPendingRewards : IService
{
    /// <summary>Keeps rewards until <see cref="Settle"/>, in place of what was held under the key.</summary>
    /// <param name="key">Names the occasion for all time, as for <see cref="RewardGranter.GrantOnce"/>.</param>
    void Hold(string key, params IEnumerable<RewardItem> rewards);

    /// <summary>The same for an occasion that can come any number of times. Answers its key.</summary>
    /// <param name="kind">What the key begins with, as "chest".</param>
    string HoldNew(string kind, params IEnumerable<RewardItem> rewards);

    /// <summary>Grants what is held, at once. However often it is called, the player gets it one time.</summary>
    void Settle(string key);

    /// <summary>Grants at once what needs no show.</summary>
    /// <param name="key">As for <see cref="Hold"/>; null for an occasion that can come any number of times.</param>
    void Give(string? key, params IEnumerable<RewardItem> rewards)
    {
        if (key == null) key = HoldNew("gift", rewards);
        else Hold(key, rewards);
        Settle(key);
    }
}

/// <inheritdoc cref="IPendingRewards"/>
internal sealed partial class PendingRewards() : BaseService(autoInitialize: true), IPendingRewards, IGameStateRecord
{
    private const string FieldName = "pendingRewards";

    private Dictionary<string, List<RewardItem>> _held = [];

    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial RewardGranter Granter { get; }

    public void Hold(string key, params IEnumerable<RewardItem> rewards)
    {
        _held[key] = [.. rewards];
        SaveGameManager.ScheduleSave();
    }

    public string HoldNew(string kind, params IEnumerable<RewardItem> rewards)
    {
        var key = $"{kind}_{Convert.ToHexString(RandomNumberGenerator.GetBytes(6))}";
        Hold(key, rewards);
        return key;
    }

    public void Settle(string key)
    {
        if (_held.TryGetValue(key, out var rewards))
            Settle(key, rewards).LogFailure($"[PendingRewards] {key} could not be granted and waits for the next start");
    }

    string IGameStateRecord.Serialize() => JsonConvert.SerializeObject(_held);

    void IGameStateRecord.Deserialize(string text) => _held = JsonConvert.DeserializeObject<Dictionary<string, List<RewardItem>>>(text) ?? [];

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(SaveGameManager.Initialize(), Granter.Initialize());
        SaveGameManager.AddRecord(FieldName, this);
        foreach (var key in _held.Keys.ToArray()) Settle(key);
    }

    /// <summary>Only what is known to be saved is forgotten here; until then the key keeps it from being granted again.</summary>
    private async Task Settle(string key, List<RewardItem> rewards)
    {
        if (!await Granter.GrantOnce(key, rewards)) return;
        if (_held.Remove(key)) SaveGameManager.ScheduleSave();
    }
}
