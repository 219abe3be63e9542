using Varnolo.Core.Services;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>Marks record types whose public fields are stored as internal data, not as public data.</summary>
internal interface Extended;

/// <summary>A player in the community. Fields that a game adds in a derived class are public data.</summary>
public class User : Serializable
{
    /// <summary>The parts of a stored user, for selecting what to write.</summary>
    public const string All = "all", SourceData = "sourceData", PublicData = "publicData", InternalData = "internalData", Houses = "houses";

    // Only fields are stored, under their own names. The properties give others access to them.
    internal int lastOnline;
    internal bool online;

    private readonly ListenerList<UpdateListener> _updateListeners = new(nameof(User));

    public interface UpdateListener
    {
        void OnUpdate();
    }

    /// <summary>The id of the user's account.</summary>
    public string? Id { get; set; }

    public int LastOnline => lastOnline;
    public bool Online => online;

    public void AddUpdateListener(UpdateListener listener) => _updateListeners.AddOnce(listener);

    public void RemoveUpdateListener(UpdateListener listener) => _updateListeners.Remove(listener);

    public void TriggerUpdateListeners() => _updateListeners.Notify(static listener => listener.OnUpdate());
}

/// <summary>A user with the data that only they can read.</summary>
public abstract class ExtendedUser : User, Extended
{
    /// <summary>The houses that the user belongs to. Hides the constant <see cref="User.Houses"/>.</summary>
    public new List<House.Reference> Houses { get; set; } = [];

    /// <summary>The public data, for code that doesn't know its type.</summary>
    public abstract User ExternalObject { get; internal set; }
}

/// <typeparam name="TUser">The type of the user's public data.</typeparam>
public class ExtendedUser<TUser> : ExtendedUser where TUser : User, new()
{
    private readonly ListenerList<InternalUpdateListener> _internalUpdateListeners = new(nameof(User));

    public interface InternalUpdateListener
    {
        void OnInternalUpdate();
    }

    /// <summary>The public data, which all players can see.</summary>
    public TUser External { get; set; } = new();

    /// <summary>The same as <see cref="External"/>.</summary>
    public sealed override User ExternalObject
    {
        get => External;
        internal set => External = (TUser)value;
    }

    public void AddInternalUpdateListener(InternalUpdateListener listener) => _internalUpdateListeners.AddOnce(listener);

    public void RemoveInternalUpdateListener(InternalUpdateListener listener) => _internalUpdateListeners.Remove(listener);

    public void TriggerInternalUpdateListeners() => _internalUpdateListeners.Notify(static listener => listener.OnInternalUpdate());
}
