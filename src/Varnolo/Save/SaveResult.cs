namespace Varnolo.Save;

/// <summary>Where the state is saved to or loaded from. Not flags: the only combination is All.</summary>
public enum FileSaveType { None = 0, All = 1, CloudSave = 2, LocalFile = 3 }

public interface ISaveResult
{
    /// <summary>What was saved or loaded, for example "LocalFile". If a record is missing, this is "Field not found" instead.</summary>
    string ResultType { get; }

    /// <summary>The name of the record if it was missing. Otherwise empty.</summary>
    string Message { get; }

    /// <summary>The results of the parts.</summary>
    IReadOnlyList<ISaveResult> AggregateResults { get; }

    /// <summary>The names of the records that were missing or invalid.</summary>
    IReadOnlyList<string> MissingRecords =>
        [.. AggregateResults.Where(static part => part.ResultType == SaveResultType.FieldNotFound).Select(static part => part.Message)];

    void AddResult(ISaveResult result);

    void AddMissingRecord(string name) => AddResult(new SaveResult(SaveResultType.FieldNotFound, message: name));
}

/// <summary>The result of a save or load, with the results of its parts.</summary>
public sealed class SaveResult(string resultType, string message = "") : ISaveResult
{
    private readonly List<ISaveResult> _aggregateResults = [];

    public SaveResult(FileSaveType target) : this(target.ToString()) { }

    public string ResultType { get; } = resultType;
    public string Message { get; } = message;
    public IReadOnlyList<ISaveResult> AggregateResults => _aggregateResults;

    public void AddResult(ISaveResult result) => _aggregateResults.Add(result);
}

/// <summary>The errors that saves and loads return. Callers compare results with them.</summary>
public static class SaveResultType
{
    public const string FileLoadFailure = "File load failure";
    public const string FileSaveFailure = "File save failure";
    public const string FileNotFound = "File not found";
    public const string FieldNotFound = "Field not found";
    public const string SaveStrategyNotFound = "Save strategy not found";
    public const string LoadStrategyNotFound = "Load strategy not found";
    public const string NoConnection = "No connection";
}
