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

/// <summary>For services that change usernames. The game itself notifies the <see cref="IdentityUpdatedListener"/>.</summary>
public interface UsernameUpdatedListener
{
    void OnUsernameUpdated();
}

/// <summary>Notified when the cloud has checked whether a username is available.</summary>
public interface UsernameAvailableListener
{
    void OnUsernameAvailable(string username);
    void OnUsernameTaken(string username);
}

/// <summary>The local player's public identity: the name, the trophies, and the record that other players see.</summary>
/// <param name="onConfirmed">Called each time the identity has been updated.</param>
public sealed class MultiplayerIdentity(PlayerProfile player, ISaveGame saveGame, Action onConfirmed)
{
    private readonly List<IdentityUpdatedListener> _identityListeners = [];
    private readonly List<RankUpdatedListener> _rankListeners = [];
    private readonly List<UsernameUpdatedListener> _usernameListeners = [];
    private readonly List<UsernameAvailableListener> _availableListeners = [];

    public string? Username { get; private set; }

    /// <summary>The number of trophies that the cloud has recorded for the player.</summary>
    public int Rank { get; private set; }

    /// <summary>The record that other players see. Null before the identity has been built.</summary>
    public DuelPlayer? Self { get; set; }

    /// <summary>Whether the identity has been built in this run of the game.</summary>
    public bool Confirmed { get; set; }

    public void AddIdentityUpdatedListener(IdentityUpdatedListener listener) => Add(_identityListeners, listener);
    public void AddRankUpdatedListener(RankUpdatedListener listener) => Add(_rankListeners, listener);
    public void AddUsernameUpdatedListener(UsernameUpdatedListener listener) => Add(_usernameListeners, listener);
    public void AddUsernameAvailableListener(UsernameAvailableListener listener) => Add(_availableListeners, listener);
    public void RemoveIdentityUpdatedListener(IdentityUpdatedListener listener) => _identityListeners.Remove(listener);
    public void RemoveRankUpdatedListener(RankUpdatedListener listener) => _rankListeners.Remove(listener);
    public void RemoveUsernameUpdatedListener(UsernameUpdatedListener listener) => _usernameListeners.Remove(listener);
    public void RemoveUsernameAvailableListener(UsernameAvailableListener listener) => _availableListeners.Remove(listener);

    public void TriggerIdentityUpdatedListeners() => _identityListeners.ToList().ForEach(static listener => listener.OnIdentityUpdated());
    public void TriggerRankUpdatedListeners() => _rankListeners.ToList().ForEach(static listener => listener.OnRankUpdated());

    public void TriggerUsernameUpdatedListeners() => _usernameListeners.ToList().ForEach(static listener => listener.OnUsernameUpdated());

    public void TriggerUsernameAvailableListeners(string username, bool isAvailable)
    {
        foreach (var listener in _availableListeners.ToArray())
        {
            if (isAvailable) listener.OnUsernameAvailable(username);
            else listener.OnUsernameTaken(username);
        }
    }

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

    /// <summary>The same as <see cref="BuildIdentity"/>. Called after the player's profile has changed.</summary>
    public void SynchronizeIdentity() => BuildIdentity();

    /// <summary>Builds the identity from the player's profile. Players who already have a name keep it.</summary>
    public void BuildIdentity()
    {
        Self = new();
        Username = string.IsNullOrEmpty(player.Username) ? GenerateUsername() : player.Username;
        Rank = player.Trophies;
        UpdateIdentity();
    }

    /// <summary>Uses a record that already exists instead of building one.</summary>
    public void AdoptIdentity(DuelPlayer self)
    {
        Self = self;
        Username = self.username;
        Rank = self.Rank;
        UpdateIdentity();
    }

    /// <summary>Copies the player's current profile into the record that other players see.</summary>
    public void UpdateIdentity()
    {
        Self?.GenerateFromProfile(player, this);
        IdentityUpdated();
    }

    /// <summary>Called when the identity has been built or updated. Confirms it, remembers its ID for the next session, and notifies the listeners.</summary>
    public void IdentityUpdated()
    {
        if (Self?.Id is { } id) player.LastSessionPlayFabPlayerId = id;
        Log.Info("Identity updated");
        Confirmed = true;
        onConfirmed();
        TriggerIdentityUpdatedListeners();
    }

    public static string GenerateUsername() => $"Player#{Random.Range(10000, 99999)}";

    private static void Add<T>(List<T> listeners, T listener)
    {
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }
}
