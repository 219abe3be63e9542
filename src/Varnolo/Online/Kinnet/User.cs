using Varnolo.Core.Services;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>Marks the records whose own public fields are nobody else's business.</summary>
internal interface Extended;

/// <summary>A player as the community knows him. What a game adds in a record of its own, others can see.</summary>
public class User : Serializable
{
    /// <summary>The parts of a stored user, to choose what is written.</summary>
    public const string All = "all", SourceData = "sourceData", PublicData = "publicData", InternalData = "internalData", Houses = "houses";

    internal int lastOnline;
    internal bool online;

    private readonly ListenerList<UpdateListener> _updateListeners = new(nameof(User));

    public interface UpdateListener
    {
        void OnUpdate();
    }

    /// <summary>The id of his account.</summary>
    public string? Id { get; set; }

    public int LastOnline => lastOnline;
    public bool Online => online;

    public void AddUpdateListener(UpdateListener listener) => _updateListeners.AddOnce(listener);

    public void RemoveUpdateListener(UpdateListener listener) => _updateListeners.Remove(listener);

    public void TriggerUpdateListeners() => _updateListeners.Tell(0, static (listener, _) => listener.OnUpdate());
}

/// <summary>A user with what only he himself reads.</summary>
public abstract class ExtendedUser : User, Extended
{
    /// <summary>The houses that he belongs to.</summary>
    public new List<House.Reference> Houses { get; set; } = [];

    /// <summary>What others see of him.</summary>
    public abstract User ExternalObject { get; internal set; }
}

/// <typeparam name="TUser">What others see of him.</typeparam>
public class ExtendedUser<TUser> : ExtendedUser where TUser : User, new()
{
    private readonly ListenerList<InternalUpdateListener> _internalUpdateListeners = new(nameof(User));

    public interface InternalUpdateListener
    {
        void OnInternalUpdate();
    }

    public TUser External { get; set; } = new();

    public sealed override User ExternalObject
    {
        get => External;
        internal set => External = (TUser)value;
    }

    public void AddInternalUpdateListener(InternalUpdateListener listener) => _internalUpdateListeners.AddOnce(listener);

    public void RemoveInternalUpdateListener(InternalUpdateListener listener) => _internalUpdateListeners.Remove(listener);

    public void TriggerInternalUpdateListeners() => _internalUpdateListeners.Tell(0, static (listener, _) => listener.OnInternalUpdate());
}
