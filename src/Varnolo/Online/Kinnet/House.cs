using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>A group of players with a limited size. Fields that a game adds in a derived class are public data.</summary>
public abstract partial class House : Serializable
{
    /// <summary>The parts of a stored house, for selecting what to write.</summary>
    public const string Users = "users", SourceData = "sourceData", PublicData = "publicData", InternalData = "internalData";

    internal const string HouseRules = "houseRules";

    // Only fields are stored, under their own names. The properties give others access to them.
    internal long timeCreated;
    internal int userLimit;
    internal int userCount;
    internal bool isFull;
    internal int updateVersion;

    /// <summary>The id of the house. If null when the house is created, the cloud generates one.</summary>
    public string? Id { get; set; }

    public int UserLimit => userLimit;

    /// <summary>The type of the house. Players search for houses in one list for each type.</summary>
    public abstract string? Type { get; }

    /// <summary>Returns a new house, which isn't stored yet.</summary>
    public static T Prepare<T>(string id, int userLimit) where T : House, new()
    {
        var house = new T { Id = id, userLimit = userLimit };
        house.Prepare();
        return house;
    }

    /// <summary>Initialises a new house.</summary>
    public virtual void Prepare() => OnPrepare();

    protected virtual void OnPrepare() { }

    /// <summary>A user's reference to a house.</summary>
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

    /// <summary>A member of a house.</summary>
    public class UserData : Serializable
    {
        public long timeCreated;

        /// <summary>The position in the order of joining, starting at 0.</summary>
        public int joinOrder;

        public string? Id { get; set; }

        /// <summary>The house that the member belongs to. Not stored.</summary>
        public House? House { get; internal set; }

        public static T Build<T>(ExtendedHouse house, ExtendedUser user) where T : UserData, new() => new() { House = house, Id = user.Id };

        public T? GetHouse<T>() where T : House => House as T;
    }
}
