using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Determines whether this is a new player. No other class accesses the preferences that record this.</summary>
/// <param name="dataFolder">The folder with the saves. Null if nothing is stored.</param>
public sealed class NewPlayer(Stageprefs prefs, string? dataFolder) : BaseService(autoInitialize: true)
{
    private const string IsNewUserKey = "IsNewUser", HasCompletedFirstSessionKey = "HasCompletedFirstSession";

    private bool? _isNewUser;

    /// <summary>Whether nothing has been saved yet, in this run or an earlier one.</summary>
    public bool IsNewUser => _isNewUser ??= !IsRecordedAsReturning && !HasSaves;

    private bool IsRecordedAsReturning => prefs.GetInt(HasCompletedFirstSessionKey) == 1;

    private bool HasSaves => dataFolder != null && LocalSaves.Exist(dataFolder);

    /// <summary>Marks the player as returning. Must be called after the first save.</summary>
    public void MarkUserAsReturning()
    {
        if (!IsNewUser) return;
        Log.Info("[NewPlayer] Marking user as returning for next session");
        _isNewUser = false;
        RecordAsReturning();
    }

    protected override Task OnInitialize()
    {
        // Determine this before the current run saves anything. If there are saves but no preferences, those have been lost, so write them again.
        if (!IsNewUser && !IsRecordedAsReturning) RecordAsReturning();
        return Task.CompletedTask;
    }

    private void RecordAsReturning()
    {
        prefs.Set(HasCompletedFirstSessionKey, 1);
        // The game only needs the first one. The second is for testers who look into the preferences.
        prefs.Set(IsNewUserKey, 0);
        prefs.Save();
    }
}
