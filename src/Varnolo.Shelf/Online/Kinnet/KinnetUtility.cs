namespace Varnolo.Online.Kinnet;

internal static class HouseUtility
{
    /// <summary>Deletes the house. Only call this from a function that changes the stored house (<see cref="TryChange{T}"/>).</summary>
    public static void Delete(ExtendedHouse house) => house.IsDeleted = true;
}

internal static class KinnetUtility
{
    /// <summary>Sets the id under which a new house will be created.</summary>
    public static void SetId(House house, string id) => house.Id = id;
}
