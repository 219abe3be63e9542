using System.Security.Cryptography;
using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Rewards;

/// <summary>
/// Rewards that the player has won but hasn't finished viewing. They're saved before anything is opened or counted on screen, and granted once: when the
/// player takes them, or at the next launch if they left before that.
/// </summary>
public interface IPendingRewards : IService
{
    /// <summary>Keeps rewards until <see cref="Settle"/>, replacing any that were held under the key.</summary>
    /// <param name="key">Permanently identifies the occasion, as for <see cref="RewardGranter.GrantOnce"/>.</param>
    void Hold(string key, params IEnumerable<RewardItem> rewards);

    /// <summary>Like <see cref="Hold"/>, but for rewards that the player can win any number of times. Returns the new key.</summary>
    /// <param name="kind">The prefix of the key, for example "chest".</param>
    string HoldNew(string kind, params IEnumerable<RewardItem> rewards);

    /// <summary>Grants the held rewards immediately, and only once, however often this is called.</summary>
    void Settle(string key);

    /// <summary>Grants rewards immediately, without showing them first.</summary>
    /// <param name="key">As for <see cref="Hold"/>. Null for rewards that the player can win any number of times.</param>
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

    private Dictionary<string, List<RewardItem>> _pending = [];

    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial RewardGranter Granter { get; }

    public void Hold(string key, params IEnumerable<RewardItem> rewards)
    {
        _pending[key] = [.. rewards];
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
        if (_pending.TryGetValue(key, out var rewards))
            Settle(key, rewards).LogFailure($"[PendingRewards] Could not grant {key}; will try again at the next launch");
    }

    string IGameStateRecord.Serialize() => JsonConvert.SerializeObject(_pending);

    void IGameStateRecord.Deserialize(string text) => _pending = JsonConvert.DeserializeObject<Dictionary<string, List<RewardItem>>>(text) ?? [];

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(SaveGameManager.Initialize(), Granter.Initialize());
        SaveGameManager.AddRecord(FieldName, this);
        Granter.ForgetOldKeys(_pending.Keys);
        foreach (var key in _pending.Keys.ToArray()) Settle(key);
    }

    /// <summary>Grants the rewards, and removes them once the grant has been saved. Until then, the key prevents granting them twice.</summary>
    private async Task Settle(string key, List<RewardItem> rewards)
    {
        if (!await Granter.GrantOnce(key, rewards)) return;
        if (_pending.Remove(key)) SaveGameManager.ScheduleSave();
    }
}
