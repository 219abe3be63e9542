using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players.SaveGame;

namespace Varnolo.Players.Sessions;

/// <summary>Begins a session when the player comes or returns, and ends and saves it when he leaves.</summary>
public sealed class SessionService() : BaseService(autoInitialize: true), IDisposable
{
    /// <summary>Marks a profile whose earlier sessions are in the log.</summary>
    private const string ConvertedTag = "sessions1";

    /// <summary>What the cloud may take of the end.</summary>
    private static readonly TimeSpan FarewellPatience = TimeSpan.FromSeconds(2);

    private ISessionSaveModule _sessionSaveModule = null!;
    private ISessionDataProvider _sessionDataProvider = null!;
    private IStagixHooksProvider _stagixHooksService = null!;
    private SaveGameManager _saveGameManager = null!;
    private CharacterManager _characterManager = null!;
    private bool _isRunning;

    private int LevelReached => _saveGameManager.NextLevel - 1;

    public void StartSession()
    {
        _isRunning = true;
        _sessionDataProvider.AddSession();
    }

    public void EndSession(int level)
    {
        _isRunning = false;
        _sessionDataProvider.EndSession(level);
        Save();
    }

    /// <summary>Takes over what an older version has counted, once in a player's life.</summary>
    public void ConvertOldPlayerSessionData(PlayerSessionData sessionData, int levelCount)
    {
        var player = _characterManager.Player;
        if (_sessionDataProvider.GetSessionCount() > 0 || player.HasMigrationTag(ConvertedTag)) return;
        player.AddMigrationTag(ConvertedTag);
        _saveGameManager.ScheduleSave();

        var joined = sessionData.DatePlayerJoinedGame;
        Add(new() { CreatedAt = joined, EndedAt = joined });
        foreach (var duration in sessionData.SessionsDuration) Add(new() { CreatedAt = joined, EndedAt = joined.AddSeconds(duration) });
        Add(new() { EndedAt = DateTime.UtcNow, LevelAtEndOfSession = levelCount });

        void Add(Session session)
        {
            _sessionDataProvider.AddSession(session);
            Save();
        }
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _sessionSaveModule);
        dependencyResolver.Inject(out _sessionDataProvider);
        dependencyResolver.Inject(out _stagixHooksService);
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _characterManager);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_stagixHooksService.Initialize(), _sessionSaveModule.Initialize(), _sessionDataProvider.Initialize(), _saveGameManager.Initialize());
        await _sessionSaveModule.TryLoad((Save.ISaveDataProvider)_sessionDataProvider);
        _sessionDataProvider.FirstPlayed = _saveGameManager.PlayerSessionData.DatePlayerJoinedGame;
        ConvertOldPlayerSessionData(_saveGameManager.PlayerSessionData, LevelReached);
        _stagixHooksService.OnApplicationPaused += OnPaused;
        _stagixHooksService.OnApplicationQuitEvent += OnQuit;
        StartSession();
    }

    public void Dispose()
    {
        _stagixHooksService.OnApplicationPaused -= OnPaused;
        _stagixHooksService.OnApplicationQuitEvent -= OnQuit;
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
        var save = _sessionSaveModule.TrySave((Save.ISaveDataProvider)_sessionDataProvider);
        Stage.Current.FinishBeforeEnd(Task.WhenAny(save, Task.Delay(FarewellPatience)));
        save.LogFailure("[SessionService] The session could not be saved");
    }
}
