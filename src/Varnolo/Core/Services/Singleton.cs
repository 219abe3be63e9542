using System.Reflection;

namespace Varnolo.Core.Services;

/// <summary>A data asset that a scene's <see cref="Initializer"/> sets up for the whole process.</summary>
public interface Singleton
{
    void Initialize();
}

/// <summary>Gives a class one instance for the whole process, built by its private constructor when first asked for.</summary>
public abstract class Singleton<T> where T : class
{
    private static Lazy<T> _lazyInstance = new(CreateInstance);

    public static T Instance => _lazyInstance.Value;

    /// <summary>The next <see cref="Instance"/> is a new one; whoever holds the old one keeps it.</summary>
    public static void Reset() => _lazyInstance = new(CreateInstance);

    private static T CreateInstance()
    {
        var constructor = typeof(T).GetConstructor(BindingFlags.Instance | BindingFlags.NonPublic, []);
        if (constructor is not { IsPrivate: true })
            throw new InvalidOperationException($"[{typeof(T).FullName}] Unable to find a suitable private constructor with no parameters.");
        return (T)constructor.Invoke(BindingFlags.DoNotWrapExceptions, null, null, null);
    }
}
