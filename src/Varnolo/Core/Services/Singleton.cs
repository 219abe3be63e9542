using System.Reflection;

namespace Varnolo.Core.Services;


/// <summary>Gives a class a single instance for the whole process, created with its private constructor on first use.</summary>
public abstract class Singleton<T> where T : class
{
    private static Lazy<T> _lazyInstance = new(CreateInstance);

    public static T Instance => _lazyInstance.Value;

    /// <summary>Makes <see cref="Instance"/> return a new object from now on. References to the old one stay valid.</summary>
    public static void Reset() => _lazyInstance = new(CreateInstance);

    private static T CreateInstance()
    {
        var constructor = typeof(T).GetConstructor(BindingFlags.Instance | BindingFlags.NonPublic, []);
        if (constructor is not { IsPrivate: true })
            throw new InvalidOperationException($"[{typeof(T).FullName}] Unable to find a suitable private constructor with no parameters.");
        return (T)constructor.Invoke(BindingFlags.DoNotWrapExceptions, null, null, null);
    }
}
