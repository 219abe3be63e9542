/*
 * Describes how loading one provider's cloud record went. The constructor is private, so results
 * come from the factory methods, which pair each status with a message for the logs and crash
 * reports.
 */
namespace Varnolo.Save;

public enum ConversionStatus { Success = 0, DataNotFound = 1, InvalidData = 2, MigrationRequired = 3, Incomplete = 4 }

/// <summary>The result of loading a provider's record from the cloud.</summary>
public sealed record ConversionResult
{
    private ConversionResult(ConversionStatus status, string message)
    {
        Status = status;
        Message = message;
    }

    public ConversionStatus Status { get; }
    public string Message { get; }
    public bool RequiresMigration => Status == ConversionStatus.MigrationRequired;

    public static ConversionResult Success() => new(ConversionStatus.Success, "");

    /// <summary>
    /// CloudState treats this as normal for a new player: it logs the message, but neither fails
    /// the load nor lists the record as missing.
    /// </summary>
    public static ConversionResult DataNotFound(string fieldName) => new(ConversionStatus.DataNotFound, $"No {fieldName} found - new user");

    public static ConversionResult InvalidData(string reason) => new(ConversionStatus.InvalidData, reason);

    /// <summary>The record was loaded, but part of it is invalid.</summary>
    public static ConversionResult Incomplete(string reason) => new(ConversionStatus.Incomplete, reason);

    public static ConversionResult MigrationRequired(string fieldName) => new(ConversionStatus.MigrationRequired, $"{fieldName} requires migration");
}
