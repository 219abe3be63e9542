/*
 * Keeps the keys of the tutorials that the player has completed, as a list in order of completion
 * without empty or duplicate keys. Load enforces this for saved data, and the methods that add
 * keys check for it before they change the list. Changes are made directly in the current record's
 * list, then SaveChange marks the data as dirty and schedules a save; calls that change nothing
 * return before that. The local text and the cloud's object have the same shape, because the text
 * is made from that object.
 */
using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Save.Data;

namespace Varnolo.Save.Providers;

/// <summary>The tutorials that the player has completed.</summary>
internal sealed class ProgressData : SaveData
{
    /// <summary>
    /// Keeps the given list itself, not a copy, so the caller must hand over a list that nothing
    /// else changes. Load and CreateEmptyData each pass a new one.
    /// </summary>
    public ProgressData(List<string> completedBoardRuleTutorials)
    {
        CompletedBoardRuleTutorials = completedBoardRuleTutorials;
        MarkAsDirty();
    }

    /// <summary>The keys of all completed tutorials, for board rules and for features.</summary>
    public List<string> CompletedBoardRuleTutorials { get; }
}

public interface IProgressDataProvider : IService
{
    /// <summary>
    /// Returns false for a null or empty key, without a warning.
    /// </summary>
    bool IsBoardRuleTutorialCompleted(string? boardRuleKey);

    /// <summary>Records that the player has completed a tutorial, for a board rule or a feature.</summary>
    void PlayerCompletedABoardRuleTutorial(string? boardRuleTutorialKey);

    /// <summary>Returns a copy of the completed tutorials' keys, in the order of completion.</summary>
    List<string> GetCompletedBoardRuleTutorials();

    /// <summary>Marks tutorials as completed that the player must already have seen in an older version of the game.</summary>
    void UpdateOldPlayerProgression(IReadOnlyList<string>? boardRules);

    /// <summary>Returns true until the player has completed a tutorial.</summary>
    bool CheckFirstTutorialLaunch();

    /// <summary>
    /// Makes a tutorial count as not completed. A key that isn't in the list only causes a warning.
    /// </summary>
    void RemoveCompletedTutorial(string? boardRuleTutorialKey);
}

internal sealed class ProgressDataProvider() : BaseCloudSaveDataProvider<ProgressData>(autoInitialize: true), IProgressDataProvider
{
    public override string DataFieldName => Constants.ProgressData;

    /// <summary>
    /// Returns the live list, so adding to it or removing from it changes the record that is saved
    /// next. Creates an empty record if there is none yet.
    /// </summary>
    private List<string> Completed => (_data ??= CreateEmptyData()).CompletedBoardRuleTutorials;

    public bool IsBoardRuleTutorialCompleted(string? boardRuleKey) => !string.IsNullOrEmpty(boardRuleKey) && Completed.Contains(boardRuleKey);

    /// <summary>Records that the player has completed a tutorial.</summary>
    public void PlayerCompletedABoardRuleTutorial(string? boardRuleTutorialKey)
    {
        if (string.IsNullOrEmpty(boardRuleTutorialKey))
        {
            Log.Warning("[ProgressDataProvider] Attempted to complete null or empty tutorial key");
            return;
        }
        if (Completed.Contains(boardRuleTutorialKey))
        {
            Log.Info($"[ProgressDataProvider] Tutorial already completed: {boardRuleTutorialKey}");
            return;
        }
        Completed.Add(boardRuleTutorialKey);
        SaveChange();
        Log.Info($"[ProgressDataProvider] Completed tutorial: {boardRuleTutorialKey}");
    }

    /// <summary>
    /// The copy keeps callers from changing the record without a save. ConvertToCloudFirestore
    /// relies on it too: tutorials completed later don't alter an object that it has already
    /// returned.
    /// </summary>
    public List<string> GetCompletedBoardRuleTutorials() => [.. Completed];

    /// <summary>Returns true until the player has completed a tutorial.</summary>
    public bool CheckFirstTutorialLaunch()
    {
        // Reads the field instead of Completed, which would create an empty record and so make the
        // answer true. Before any record exists, the answer is false, so a returning player isn't
        // taken for a new one.
        if (_data == null) Log.Error("[ProgressDataProvider] Not initialized at time of call");
        return _data is { CompletedBoardRuleTutorials.Count: 0 };
    }

    /// <summary>Marks tutorials as completed that the player must already have seen in an older version of the game.</summary>
    public void UpdateOldPlayerProgression(IReadOnlyList<string>? boardRules)
    {
        if (boardRules is not { Count: > 0 })
        {
            Log.Warning("[ProgressDataProvider] No board rules provided for update");
            return;
        }
        // The list only grows in this loop, so comparing the counts afterwards shows whether
        // anything was added.
        var previousCount = Completed.Count;
        foreach (var rule in boardRules)
        {
            // Keys added earlier in this loop are found as well. With "a" completed, the input
            // "a", "", "b", "b" adds just one "b", and the count goes from 1 to 2.
            if (string.IsNullOrEmpty(rule) || Completed.Contains(rule)) continue;
            Completed.Add(rule);
            Log.Info($"[ProgressDataProvider] Added old player progression: {rule}");
        }
        // One save covers all added keys, and none is scheduled if every key was known or empty.
        if (Completed.Count == previousCount) return;
        SaveChange();
        Log.Info($"[ProgressDataProvider] Updated old player progression with {boardRules.Count} rules");
    }

    public void RemoveCompletedTutorial(string? boardRuleTutorialKey)
    {
        if (string.IsNullOrEmpty(boardRuleTutorialKey))
        {
            Log.Warning("[ProgressDataProvider] Attempted to remove null or empty tutorial key");
            return;
        }
        // Remove deletes only the first match, which is enough because the list has no duplicates.
        // Once the last key is gone, CheckFirstTutorialLaunch returns true again.
        if (!Completed.Remove(boardRuleTutorialKey))
        {
            Log.Warning($"[ProgressDataProvider] Tutorial not found in completed list: {boardRuleTutorialKey}");
            return;
        }
        SaveChange();
        Log.Info($"[ProgressDataProvider] Removed tutorial: {boardRuleTutorialKey}");
    }

    public override object ConvertToCloudFirestore() => new FirestoreProgressData { CompletedBoardRuleTutorials = GetCompletedBoardRuleTutorials() };

    /// <summary>
    /// DeserializeFromString reads the same type, so the two must be changed together.
    /// </summary>
    public override string SerializeToString() => JsonConvert.SerializeObject(ConvertToCloudFirestore());

    public override void DeserializeFromString(string serializedData)
    {
        var progress = JsonConvert.DeserializeObject<FirestoreProgressData>(serializedData);
        // A missing list is an error here, whereas an empty one is valid. The exception comes
        // before Load, so the current record stays in place.
        Load(progress?.CompletedBoardRuleTutorials ?? throw new JsonException("The saved text has no list of tutorials"));
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.ProgressData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestoreProgressData progress) return ConversionResult.InvalidData("ProgressData is not of expected type");
        // Unlike in the local text, a missing list in the cloud's data counts as no completed
        // tutorials.
        Load(progress.CompletedBoardRuleTutorials ?? []);
        return ConversionResult.Success();
    }

    protected override ProgressData CreateEmptyData() => new([]);

    private void Load(IEnumerable<string?> stored)
    {
        // Builds a cleaned list in the stored order, keeping the first of any duplicates: "a", "",
        // "a", "b" becomes "a", "b". The current record is replaced only after the loop.
        var completed = new List<string>();
        foreach (var key in stored)
        {
            if (string.IsNullOrEmpty(key)) Log.Warning("[ProgressData] Skipping null or empty tutorial entry");
            else if (completed.Contains(key)) Log.Warning($"[ProgressData] Duplicate tutorial entry found: {key}");
            else completed.Add(key);
        }
        _data = new(completed);
        Log.Info($"[ProgressData] Successfully loaded {completed.Count} completed tutorials");
    }

    private void SaveChange()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }
}
