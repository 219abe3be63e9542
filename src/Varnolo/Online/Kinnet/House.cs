using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>A group of players with a limited size. Fields that a game adds in a derived class are public data.</summary>
public abstract partial class House : Serializable
{
    // The fields are stored, but not the properties. The names of the fields are part of the stored format.

    /// <summary>When the house was last written, in milliseconds since 1970. The cloud sets it.</summary>
    internal long timeCreated;

    /// <summary>The maximum number of members.</summary>
    internal int userLimit;

    /// <summary>The number of members when a player last joined. It doesn't change when a member leaves.</summary>
    internal int userCount;

    internal bool isFull;

    /// <summary>Not used.</summary>
    internal int updateVersion;

    /// <summary>The id of the house. If null when the house is created, the cloud generates one.</summary>
    public string? Id { get; set; }

    public int UserLimit => userLimit;

    /// <summary>The type of the house. Players search for houses in one list for each type.</summary>
    public abstract string? Type { get; }

    /// <inheritdoc cref="Type"/>
    internal static string? TypeOf<T>() where T : House, new() => new T().Type;

    /// <summary>Returns a new house, which isn't stored yet.</summary>
    public static T Prepare<T>(string id, int userLimit) where T : House, new()
    {
        var house = new T { Id = id, userLimit = userLimit };
        house.Prepare();
        return house;
    }

    /// <summary>Initialises a new house.</summary>
    public virtual void Prepare() => OnPrepare();

    /// <summary>Override this to set the initial data of a new house.</summary>
    protected virtual void OnPrepare() { }

    /// <summary>An entry in a user's list of the houses that they belong to. Only its fields are stored there, because the id is the key.</summary>
    public sealed class Reference : Serializable
    {
        public string? type;

        public Reference() { }

        public Reference(string? type, string? id)
        {
            this.type = type;
            Id = id;
        }

        public string? Id { get; set; }
    }

    /// <summary>A member of a house. Games add their own fields in a derived class. Fields are stored, but not properties.</summary>
    public class UserData : Serializable
    {
        /// <inheritdoc cref="House.timeCreated"/>
        public long timeCreated;

        /// <summary>The position in the order of joining, starting at 0.</summary>
        public int joinOrder;

        public string? Id { get; set; }

        /// <summary>The house that the member belongs to. Not stored.</summary>
        public House? House { get; internal set; }

        /// <summary>Creates the data about a user who will join the house.</summary>
        public static T Build<T>(ExtendedHouse house, ExtendedUser user) where T : UserData, new() => new() { House = house, Id = user.Id };

        public T? GetHouse<T>() where T : House => House as T;
    }
}
