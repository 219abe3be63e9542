using Varnolo.Core.Services;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>Marks the classes of extended users and houses. The fields that games add to them are internal data, not public data.</summary>
internal interface Extended;

/// <summary>A player in the community. Fields that a game adds in a derived class are public data.</summary>
public class User : Serializable
{
    // The fields are stored, but not the properties. The names of the fields are part of the stored format.
    internal int lastOnline;
    internal bool online;

    public interface UpdateListener
    {
        void OnUpdate();
    }

    /// <summary>The id of the user's account.</summary>
    public string? Id { get; set; }

    public int LastOnline => lastOnline;
    public bool Online => online;

    /// <summary>For games to notify when they change the public data. The community never does.</summary>
    internal ListenerList<UpdateListener> UpdateListeners { get; } = new(nameof(User));
}

/// <summary>
/// A user including the data that only they can read. This base class is for code that works with all types of users. Games derive their own from
/// <see cref="ExtendedUser{TUser}"/>.
/// </summary>
public abstract class ExtendedUser : User, Extended
{
    /// <summary>The houses that the user belongs to.</summary>
    public List<House.Reference> Houses { get; set; } = [];

    /// <summary>The public data. It is a user of its own, as other players see them.</summary>
    internal abstract User PublicUser { get; }
}

/// <summary>A user with a certain type of public data.</summary>
public class ExtendedUser<TUser> : ExtendedUser where TUser : User, new()
{
    public interface InternalUpdateListener
    {
        void OnInternalUpdate();
    }

    /// <summary>The public data, which all players can see.</summary>
    public TUser External { get; set; } = new();

    /// <summary>The same as <see cref="External"/>, for code that doesn't know its type.</summary>
    internal sealed override User PublicUser => External;

    /// <summary>For games to notify when they change the internal data. The community never does.</summary>
    internal ListenerList<InternalUpdateListener> InternalUpdateListeners { get; } = new(nameof(User));
}
