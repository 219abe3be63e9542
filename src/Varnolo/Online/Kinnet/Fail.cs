namespace Varnolo.Online.Kinnet;

/// <summary>
/// The messages of exceptions that the <see cref="Syncer"/> throws. The community's listeners receive a <see cref="Fail"/> instead, which doesn't contain the
/// reason.
/// </summary>
internal static class Error
{
    public const string
        ConfigurationNotFound = "CONFIGURATION_NOT_FOUND",
        HouseNotFound = "HOUSE_NOT_FOUND",
        HouseFull = "HOUSE_FULL",
        HouseAlreadyHasUser = "HOUSE_ALREADY_HAS_USER",
        WrongUserDataType = "WRONG_USER_DATA_TYPE";
}

/// <summary>
/// Describes a failed operation to the listeners for this kind of failure. Each record has the type arguments of its operation, even if it doesn't use them,
/// so that listeners only receive the failures for their own types of houses and users.
/// </summary>
public abstract record Fail
{
    public sealed record UserRetrieve<T>(string UserId) : Fail;

    public sealed record UserUpdate<T>(T User) : Fail;

    public sealed record HouseCreate<T>(T House) : Fail;

    public sealed record HouseJoin<T>(string HouseId, House.UserData UserData) : Fail;

    public sealed record HouseLeave<T>(T House) : Fail;

    public sealed record HouseRetrieve<T>(string? Id) : Fail;

    public sealed record HousesRetrieve<T>(List<string> Ids) : Fail;

    /// <param name="Operation">The function that should have changed the house. Null if all or some of its parts should have been replaced.</param>
    public sealed record HouseUpdate<T>(T House, TryChange<T>? Operation = null) : Fail;

    public sealed record HouseUserUpdate<T, V>(T UserData, V House) : Fail;

    public sealed record HouseFind<T>(HouseFinder.Options Options) : Fail;

    public sealed record HouseFindAndJoin<T, V>(HouseFinder.Options Options, House.UserData UserData) : Fail;

    public sealed record HouseFindAndJoinOrCreate<T, V>(HouseFinder.Options Options, House.UserData UserData, T House) : Fail;
}

/// <summary>
/// Changes a record that was just read from the store. It may run several times, with newer data each time, if others change the record at the same time.
/// </summary>
/// <returns>False if the stored record should stay as it is.</returns>
public delegate bool TryChange<in T>(T record);
