using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Determines whether this is a new player. Nothing else reads or writes the preferences for this.</summary>
/// <param name="dataFolder">The folder with the saves. Null if nothing is stored.</param>
public sealed class NewPlayer(Stageprefs prefs, string? dataFolder) : BaseService(autoInitialize: true)
{
    private const string IsNewUserKey = "IsNewUser", HasCompletedFirstSessionKey = "HasCompletedFirstSession";

    private static readonly string[] SaveFiles = ["gamestate.json", "localFileSave.json"];

    private bool? _isNewUser;

    /// <summary>True until the first save of the first run.</summary>
    public bool IsNewUser => _isNewUser ??= !HasCompletedFirstSession && !FindSaves();

    /// <summary>Whether this run or an earlier one has saved.</summary>
    public bool HasCompletedFirstSession => prefs.GetInt(HasCompletedFirstSessionKey) == 1;

    /// <summary>Must be called once the player has a save to come back to.</summary>
    public void MarkUserAsReturning()
    {
        if (!IsNewUser) return;
        Log.Info("[NewPlayer] Marking user as returning for next session");
        MarkAsReturning();
    }

    protected override Task OnInitialize()
    {
        // Determine this before the current run writes anything.
        _ = IsNewUser;
        return Task.CompletedTask;
    }

    private bool FindSaves()
    {
        if (dataFolder == null || !Array.Exists(SaveFiles, file => new GuardedFile(Path.Combine(dataFolder, file)).Exists)) return false;
        MarkAsReturning();
        return true;
    }

    private void MarkAsReturning()
    {
        _isNewUser = false;
        prefs.Set(HasCompletedFirstSessionKey, 1);
        prefs.Set(IsNewUserKey, 0);
        prefs.Save();
    }
}
