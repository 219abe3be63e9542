using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Knows whether somebody plays for the first time. Nobody else reads or writes the marks for it.</summary>
/// <param name="dataFolder">Where saves lie, or null where nothing is kept.</param>
public sealed class NewPlayer(Stageprefs prefs, string? dataFolder) : BaseService(autoInitialize: true)
{
    private const string IsNewUserKey = "IsNewUser", HasCompletedFirstSessionKey = "HasCompletedFirstSession";

    private static readonly string[] SaveFiles = ["gamestate.json", "localFileSave.json"];

    private bool? _isNewUser;

    /// <summary>True until the first save of the first run.</summary>
    public bool IsNewUser => _isNewUser ??= !HasCompletedFirstSession && !FindSaves();

    /// <summary>Whether an earlier run, or this one, has saved.</summary>
    public bool HasCompletedFirstSession => prefs.GetInt(HasCompletedFirstSessionKey) == 1;

    /// <summary>Called once the player has something to come back to.</summary>
    public void MarkUserAsReturning()
    {
        if (!IsNewUser) return;
        Log.Info("[NewPlayer] Marking user as returning for next session");
        Mark();
    }

    protected override Task OnInitialize()
    {
        // Decided before this run writes anything.
        _ = IsNewUser;
        return Task.CompletedTask;
    }

    private bool FindSaves()
    {
        if (dataFolder == null || !Array.Exists(SaveFiles, file => new GuardedFile(Path.Combine(dataFolder, file)).Exists)) return false;
        Mark();
        return true;
    }

    private void Mark()
    {
        _isNewUser = false;
        prefs.Set(HasCompletedFirstSessionKey, 1);
        prefs.Set(IsNewUserKey, 0);
        prefs.Save();
    }
}
