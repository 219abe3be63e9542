using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Determines whether this is a new player. No other class accesses the preferences that record this.</summary>
/// <param name="dataFolder">The folder with the saves. Null if nothing is stored.</param>
public sealed class NewPlayer(Stageprefs prefs, string? dataFolder) : BaseService(autoInitialize: true)
{
    private const string IsNewUserKey = "IsNewUser", HasCompletedFirstSessionKey = "HasCompletedFirstSession";

    private static readonly string[] SaveFiles = ["gamestate.json", "localFileSave.json"];

    private bool? _isNewUser;

    /// <summary>Whether nothing has been saved yet, in this run or an earlier one.</summary>
    public bool IsNewUser => _isNewUser ??= Determine();

    /// <summary>The opposite of <see cref="IsNewUser"/>, as the preferences record it.</summary>
    public bool HasCompletedFirstSession => prefs.GetInt(HasCompletedFirstSessionKey) == 1;

    /// <summary>Marks the player as returning. Must be called after the first save.</summary>
    public void MarkUserAsReturning()
    {
        if (!IsNewUser) return;
        Log.Info("[NewPlayer] Marking user as returning for next session");
        RecordReturn();
    }

    protected override Task OnInitialize()
    {
        // Determine this before the current run writes anything.
        _ = IsNewUser;
        return Task.CompletedTask;
    }

    private bool Determine()
    {
        if (HasCompletedFirstSession) return false;
        var hasSaves = dataFolder != null && Array.Exists(SaveFiles, file => new GuardedFile(Path.Combine(dataFolder, file)).Exists);
        if (!hasSaves) return true;
        // The preferences have been lost, so write them again.
        RecordReturn();
        return false;
    }

    private void RecordReturn()
    {
        _isNewUser = false;
        prefs.Set(HasCompletedFirstSessionKey, 1);
        // The game only needs the first one. The second is for testers who look into the preferences.
        prefs.Set(IsNewUserKey, 0);
        prefs.Save();
    }
}
