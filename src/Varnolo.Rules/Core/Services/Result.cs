namespace Varnolo.Core.Services;

/// <summary>The outcome of an operation that can fail: a value, or the reason why there is none.</summary>
public class Result<T>
{
    protected Result(T? data, bool isSuccess, string error)
    {
        Data = data;
        IsSuccess = isSuccess;
        Error = error;
    }

    public T? Data { get; }
    public bool IsSuccess { get; }
    public string Error { get; }

    public static Result<T> Success(T data) => new(data, true, "");
    public static Result<T> Failure(string message) => new(default, false, message);
    public static Result<T> Failure(T data, string message) => new(data, false, message);
}

/// <summary>The result type of operations that return no value.</summary>
public readonly struct Unit
{
    public static readonly Unit Value = default;
}
