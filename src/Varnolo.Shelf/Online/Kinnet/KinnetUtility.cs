namespace Varnolo.Online.Kinnet;

internal static class HouseUtility
{
    /// <summary>Deletes the house. Only call this from the operation of <see cref="Community.UpdateHouse{T}(T, Predicate{T}, string?)"/>.</summary>
    public static void Delete(ExtendedHouse house) => house.IsDeleted = true;
}

internal static class KinnetUtility
{
    /// <summary>Sets the id under which a new house will be created.</summary>
    public static void SetId(House house, string id) => house.Id = id;
}
