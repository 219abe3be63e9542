using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players.SaveGame;

namespace Varnolo.Players.Sessions;

/// <summary>Starts a session when the player starts the game or returns to it, and ends and saves it when they leave.</summary>
internal sealed partial class SessionService() : BaseService(autoInitialize: true)
{
    /// <summary>The migration tag for profiles whose older session counts have been added to the log.</summary>
    private const string ConvertedTag = "sessions1";

    /// <summary>How long the game waits for the cloud to save the last session before it exits.</summary>
    private static readonly TimeSpan ExitTimeout = TimeSpan.FromSeconds(2);

    [Injected] private partial ISessionSaveModule SessionSaveModule { get; }
    [Injected] private partial ISessionDataProvider SessionDataProvider { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private bool _isRunning;

    private int LevelReached => PlayerState.NextLevel - 1;

    public void StartSession()
    {
        _isRunning = true;
        SessionDataProvider.AddSession();
    }

    public void EndSession(int level)
    {
        _isRunning = false;
        SessionDataProvider.EndSession(level);
        Save();
    }

    /// <summary>Adds the sessions counted by an older version to the log. This happens only once per player.</summary>
    public void ConvertOldPlayerSessionData(PlayerSessionData sessionData, int levelCount)
    {
        var player = CharacterManager.Player;
        if (SessionDataProvider.GetSessionCount() > 0 || player.HasMigrationTag(ConvertedTag)) return;
        player.AddMigrationTag(ConvertedTag);
        SaveGameManager.ScheduleSave();

        // An empty session records when the player joined.
        var joined = sessionData.DatePlayerJoinedGame;
        Add(new Session { CreatedAt = joined, EndedAt = joined });
        // The older sessions only have to be counted. Their times aren't known, so each starts when the player joined, and lasts a second per minute.
        foreach (var minutes in sessionData.SessionsDuration) Add(new Session { CreatedAt = joined, EndedAt = joined.AddSeconds(minutes) });
        // The last one records the level that the player has reached.
        Add(new Session { EndedAt = GameClock.UtcNow, LevelAtEndOfSession = levelCount });

        void Add(Session session)
        {
            SessionDataProvider.AddSession(session);
            Save();
        }
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Hooks.Initialize(), SessionSaveModule.Initialize(), SessionDataProvider.Initialize(), SaveGameManager.Initialize());
        await SessionSaveModule.TryLoad(SessionDataProvider);
        SessionDataProvider.FirstPlayed = SaveGameManager.PlayerSessionData.DatePlayerJoinedGame;
        ConvertOldPlayerSessionData(SaveGameManager.PlayerSessionData, LevelReached);
        Hooks.OnApplicationPaused += OnPaused;
        Hooks.OnApplicationQuitEvent += OnQuit;
        Own(new Subscription(() => Hooks.OnApplicationPaused -= OnPaused), new Subscription(() => Hooks.OnApplicationQuitEvent -= OnQuit));
        StartSession();
    }

    private void OnPaused(bool isPaused)
    {
        if (isPaused) EndSession(LevelReached);
        else StartSession();
    }

    private void OnQuit()
    {
        if (_isRunning) EndSession(LevelReached);
    }

    private void Save()
    {
        var save = SessionSaveModule.TrySave(SessionDataProvider);
        Stage.Current.FinishBeforeExit(Task.WhenAny(save, Task.Delay(ExitTimeout)));
        save.LogFailure("[SessionService] The session could not be saved");
    }
}
