using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online.Identity;

/// <summary>Notified when the player's name or another part of their identity has changed.</summary>
public interface IdentityUpdatedListener
{
    void OnIdentityUpdated();
}

/// <summary>Notified when the cloud has recorded another number of trophies for the player.</summary>
public interface RankUpdatedListener
{
    void OnRankUpdated();
}

/// <summary>The local player's public identity: the name, the trophies, and the record that other players see.</summary>
public sealed class MultiplayerIdentity(PlayerProfile player, ISaveGame saveGame)
{
    private readonly List<IdentityUpdatedListener> _identityListeners = [];
    private readonly List<RankUpdatedListener> _rankListeners = [];

    public string? Username { get; internal set; }

    /// <summary>The number of trophies that the cloud has recorded for the player.</summary>
    public int Rank { get; internal set; }

    /// <summary>The record that other players see. Null before the identity has been built.</summary>
    public DuelPlayer? Self { get; set; }

    /// <summary>Whether the identity has been built in this run of the game.</summary>
    public bool Confirmed { get; set; }

    public void AddIdentityUpdatedListener(IdentityUpdatedListener listener) => Add(_identityListeners, listener);
    public void AddRankUpdatedListener(RankUpdatedListener listener) => Add(_rankListeners, listener);
    public void RemoveIdentityUpdatedListener(IdentityUpdatedListener listener) => _identityListeners.Remove(listener);
    public void RemoveRankUpdatedListener(RankUpdatedListener listener) => _rankListeners.Remove(listener);

    public void TriggerIdentityUpdatedListeners() => _identityListeners.ToList().ForEach(static listener => listener.OnIdentityUpdated());
    public void TriggerRankUpdatedListeners() => _rankListeners.ToList().ForEach(static listener => listener.OnRankUpdated());

    /// <summary>Changes the player's name, which is a part of their identity.</summary>
    public void UpdateUsername(string username)
    {
        Username = username;
        player.SetUsername(username);
        TriggerIdentityUpdatedListeners();
        saveGame.ScheduleSave();
    }

    /// <summary>Changes the player's number of trophies, also in the record that other players see.</summary>
    public void UpdateRank(int rank)
    {
        Rank = rank;
        if (Self is { } self) self.Rank = rank;
        TriggerRankUpdatedListeners();
    }

    /// <summary>Builds the identity from the player's profile. Players who already have a name keep it.</summary>
    public void BuildIdentity()
    {
        Self = new();
        Username = string.IsNullOrEmpty(player.Username) ? GenerateUsername() : player.Username;
        Rank = player.Trophies;
        UpdateIdentity();
    }

    /// <summary>Copies the player's current profile into the record that other players see.</summary>
    public void UpdateIdentity()
    {
        Self?.GenerateFromProfile(player, this);
        IdentityUpdated();
    }

    /// <summary>Confirms the identity, remembers its ID for the next session, and notifies the listeners.</summary>
    public void IdentityUpdated()
    {
        if (Self?.Id is { } id) player.LastSessionPlayFabPlayerId = id;
        Log.Info("Identity updated");
        Confirmed = true;
        Log.Info($"Identity confirmed as {Self?.username}");
        TriggerIdentityUpdatedListeners();
    }

    public static string GenerateUsername() => $"Player#{Random.Range(10000, 99999)}";

    private static void Add<T>(List<T> listeners, T listener)
    {
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }
}
